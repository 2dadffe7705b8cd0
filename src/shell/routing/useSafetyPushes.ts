import { useEffect, useEffectEvent, useRef } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { hideNudgeNotification, showNudgeNotification } from '#/api/checkinNotification';
import { ignoreFailure, inBackground } from '#/base/inBackground';
import { useT } from '#/i18n';
import { emergencyCard, front, isSamePage, routeRequests } from '#/navigation';
import { onAppActive } from '#/platform/appState';
import { vibrate } from '#/platform/feedback';
import { push } from '#/platform/push';
import type { PushData } from '#/platform/push.types';
import { checkOwnAlarm, isAlarmOver } from '#/safety';
import { showToast } from '#/ui/toast';
import { heard, isPage } from '../push/heard';
import { getInitialPanicRoute, onPanicArrived, onPanicOpened } from '../push/notifications';
import { nudgeMinutesLeft, type PanicRoute } from '../push/rules';

type AlarmPage = Extract<PanicRoute, { route: 'AlarmAlert' }>;

const LOOK_AGAIN_MS = 20_000;
/** Where the phone shows no notifications: a pause and a pulse, in turns. */
const ALARM_PULSES = [0, 800, 300, 800, 300, 800];

let isLaunchFollowed = false;

/** What colleagues in danger, a check-in that runs out and invitations lead to. */
export function useSafetyPushes() {
  const { token, isLoading } = useAuth();
  const t = useT();
  useLapse();

  async function sound(text: string, show: () => unknown) {
    if (await push.hasPermission()) return void (await show());
    vibrate(ALARM_PULSES);
    showToast(text);
  }
  function announceNudge(page: PanicRoute & { route: 'Nudge' }, data: PushData) {
    const show = () => {
      const minsLeft = nudgeMinutesLeft(data);
      inBackground(sound(t('push.checkin_nudge_title', { minsLeft }), () => showNudgeNotification(minsLeft)));
    };
    heard.arrive({ page, show, hide: hideNudgeNotification });
  }
  function announceAlarm(page: AlarmPage) {
    const { alarmId, ownerName } = page.params;
    const title = ownerName ? t('push.alarm_title_named', { owner_name: ownerName }) : t('push.alarm_title');
    const data = { type: 'alarm', alarm_id: alarmId, ...(ownerName && { owner_name: ownerName }) };
    const show = () =>
      inBackground(sound(title, () => push.show({ title, body: t('push.alarm_body_fallback'), data })));
    heard.arrive({ page, show, hide: () => inBackground(push.hide(alarmId)) });
  }

  const { tap } = useTapsWithoutSession();
  const opened = useEffectEvent((page: PanicRoute) => {
    if (page.route === 'AlarmAlert') tap(page);
    if (token) routeRequests.ask({ ...page, asked: true });
  });
  /** What has come before it was known who is signed in. In front the phone itself shows no pushes. */
  const early = useRef<[PanicRoute, PushData][]>([]);
  const arrived = useEffectEvent((page: PanicRoute, data: PushData) => {
    if (isLoading) early.current.push([page, data]);
    if (isLoading || !token) return;
    if (page.route === 'Nudge') announceNudge(page, data);
    if (page.route === 'AlarmAlert') announceAlarm(page);
    // A page in sight reads anew by itself. Kept, the request would open it once more when she leaves it.
    const inSight = front.page();
    if (!inSight || !isSamePage(inSight, page)) routeRequests.ask(page);
  });

  useEffect(() => onPanicArrived((page, data) => arrived(page, data)), []);
  useEffect(() => {
    if (isLoading) return;
    for (const [page, data] of early.current.splice(0)) arrived(page, data);
    if (!isLaunchFollowed) {
      isLaunchFollowed = true;
      void getInitialPanicRoute().then((page) => page && opened(page));
    }
    return onPanicOpened((page) => opened(page));
  }, [isLoading]);
  useEffect(() => heard.start(), []);
}

/** An alarm that is over is not worth opening any more, nor its notification. The user's own then keeps nothing silent. */
function useLapse() {
  const { token } = useAuth();
  useEffect(() => {
    if (!token) return;
    const end = (page: AlarmPage) => {
      heard.end(page);
      routeRequests.drop((request) => isPage(request, page));
    };
    const look = () => {
      checkOwnAlarm(token).catch(ignoreFailure);
      for (const page of heard.alarms()) {
        isAlarmOver(token, page.params.alarmId).then((isOver) => isOver && end(page), ignoreFailure);
      }
    };
    const timer = setInterval(look, LOOK_AGAIN_MS);
    const stops = [
      onAppActive((isActive) => void (isActive && look())),
      push.onReceived(({ type, alarm_id: alarmId, stood_down: hasEnded }) => {
        if (type !== 'alarm_update') return;
        checkOwnAlarm(token).catch(ignoreFailure);
        if (alarmId && hasEnded === '1') end({ route: 'AlarmAlert', params: { alarmId } });
      }),
    ];
    return () => {
      clearInterval(timer);
      for (const stop of stops) stop();
    };
  }, [token]);
}

/**
 * Without a session an alarm cannot be read. Whoever taps it gets the emergency number first, and the alarm once she has
 * signed in. The session may also turn out to be over only after the tap.
 */
function useTapsWithoutSession() {
  const { token } = useAuth();
  const tapped = useRef<AlarmPage>(undefined);
  const unread = useRef<AlarmPage>(undefined);

  useEffect(() => {
    const page = token ? unread.current : tapped.current;
    if (!page) return;
    if (token) {
      unread.current = undefined;
      // Without the name: it may be another user who has signed in.
      const { alarmId } = page.params;
      routeRequests.ask({ route: 'AlarmAlert', params: { alarmId }, asked: true });
      return;
    }
    const isWaiting = routeRequests.getKept().some((request) => isPage(request, page));
    const inSight = front.page();
    if (isWaiting) routeRequests.ask(emergencyCard);
    if (isWaiting || (inSight && isSamePage(inSight, page))) unread.current = page;
  }, [token]);

  return {
    tap(page: AlarmPage) {
      tapped.current = page;
      if (token) return;
      unread.current = page;
      routeRequests.ask({ ...emergencyCard, asked: true });
    },
  };
}
