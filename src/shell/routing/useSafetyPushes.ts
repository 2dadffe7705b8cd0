import { useEffect, useEffectEvent } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { showNudgeNotification } from '#/api/checkinNotification';
import { inBackground } from '#/base/inBackground';
import { useT } from '#/i18n';
import { holds, order, routeRequests } from '#/navigation';
import { push } from '#/platform/push';
import type { PushData } from '#/platform/push.types';
import { getInitialPanicRoute, onPanicArrived, onPanicOpened } from '../push/notifications';
import { nudgeMinutesLeft, type PanicRoute } from '../push/rules';
import { followLaunch } from './launch';

/** The notification of an alarm sounds on a muted phone, too: it would give away a user who needs help herself. */
function hasToBeSilent() {
  const { layer, inSight } = order.get();
  return holds.isUnderWay() || (layer === 'stack' && inSight === 'urgent');
}

/** What colleagues in danger, a check-in that runs out and invitations lead to. */
export function useSafetyPushes() {
  const { token, isLoading } = useAuth();
  const t = useT();

  const ask = (page: PanicRoute, asked: boolean) => {
    if (token) return routeRequests.ask({ ...page, asked });
    if (page.route !== 'AlarmAlert') return;
    // It waits for the sign-in. Another user may read no name: her back end refuses her the rest.
    const { alarmId } = page.params;
    routeRequests.ask({ route: 'AlarmAlert', params: { alarmId }, asked });
  };
  const opened = useEffectEvent((page: PanicRoute) => ask(page, true));
  const arrived = useEffectEvent((page: PanicRoute, data: PushData) => {
    if (!token && !isLoading) return;
    if (page.route === 'Nudge') showNudgeNotification(nudgeMinutesLeft(data));
    if (page.route === 'AlarmAlert' && !hasToBeSilent()) {
      const { ownerName } = page.params;
      const title = ownerName ? t('push.alarm_title_named', { owner_name: ownerName }) : t('push.alarm_title');
      inBackground(push.show({ title, body: t('push.alarm_body_fallback'), data }));
    }
    ask(page, false);
  });

  useEffect(() => onPanicArrived((page, data) => arrived(page, data)), []);
  useEffect(() => onPanicOpened((page) => opened(page)), []);
  useEffect(() => {
    if (isLoading) return;
    followLaunch('safety', () => void getInitialPanicRoute().then((page) => page && opened(page)));
  }, [isLoading]);
}
