import { useRoute } from '@react-navigation/native';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { hideSessionNotification, showSessionNotification } from '#/api/checkinNotification';
import { withTimeLimit } from '#/api/http';
import { holds, openOutcome, routeRequests } from '#/navigation';
import { useChange, useLoaded } from '#/ui/loading';
import { type Alarm, getCurrentAlarm } from '../alarm/client';
import { ownAlarm } from '../alarm/ownAlarm';
import { isLive } from '../alarm/rules';
import { useLeave } from '../useLeave';
import { type CheckinSession, extendCheckin, getCurrentCheckin, markCheckinSafe } from './client';
import { lastCheckin } from './lastCheckin';

const ALARM_LOOK_MS = 2000;

/**
 * The alarm of a check-in that has run out, if "I'm safe" came too late to end it: the back end then takes the check-in for
 * ended, and her three are still on their way.
 */
async function findAlarmLeft(token: string, checkin: CheckinSession | null): Promise<Alarm | null> {
  const now = lastCheckin.get()?.now ?? checkin?.now ?? '';
  if (checkin?.state === 'running' && Date.parse(now) < Date.parse(checkin.due_at)) return null;
  const alarm = await withTimeLimit(ALARM_LOOK_MS, () => getCurrentAlarm(token)).catch(() => null);
  return alarm && isLive(alarm) ? alarm : null;
}

/** The user's check-in and what she can do with it. The phone's own notification follows every record that comes in. */
export function useCheckin() {
  const { token } = useAuth();
  const { key } = useRoute();
  const { finish } = useLeave();
  const { value, hasFailed, isLoading, reload, lookUp, put } = useLoaded(getCurrentCheckin);
  // What is held must not vanish from under the finger when the check-in ends.
  const [shown, setShown] = useState<CheckinSession | null | undefined>(() => lastCheckin.get() ?? undefined);
  const isHeld = useSyncExternalStore(holds.subscribe, holds.isUnderFinger);
  const checkin = value === undefined || (isHeld && !value) ? shown : value;
  if (checkin !== shown) setShown(checkin);
  // Neither waits for the other: "I'm safe" counts at once, even where added time is still on its way.
  const adding = useChange();
  const ending = useChange();
  const [failure, setFailure] = useState<{ of: 'safe' | 'addTime'; dueAt?: string }>();
  // A later end tells that the time was added after all.
  const isOutdated = failure?.of === 'addTime' && failure.dueAt !== checkin?.due_at;

  useEffect(() => {
    if (checkin?.state === 'running') showSessionNotification(checkin, token);
    else if (checkin !== undefined) hideSessionNotification();
  }, [checkin, token]);

  /** It may arrive yet, and then the next record tells. */
  const failAndLook = (of: 'safe' | 'addTime') => {
    setFailure({ of, dueAt: checkin?.due_at });
    void reload();
  };

  return {
    checkin,
    /** False while it is only remembered from before. */
    isRead: value !== undefined,
    hasFailed,
    isLoading,
    reload,
    isAdding: adding.isBusy,
    isEnding: ending.isBusy,
    /** Something on the page is being held: the page must not change its form. */
    isHeld,
    failed: isOutdated ? undefined : failure?.of,

    async addTime(minutes: number) {
      if (!token) return;
      setFailure(undefined);
      const known = checkin ?? (await lookUp());
      if (known === undefined) return failAndLook('addTime');
      const outcome = known && (await adding.make(extendCheckin(token, known, minutes), `${known.due_at} ${minutes}`));
      if (!outcome) return;
      if (outcome.end === 'done') put(outcome.answer);
      else failAndLook('addTime');
    },

    async sayIAmSafe() {
      if (!token) return;
      setFailure(undefined);
      const known = checkin ?? (await lookUp());
      if (known === undefined) return failAndLook('safe');
      const until = ownAlarm.untilNextRaise();
      // Null where none is running.
      const outcome = known && (await ending.make(markCheckinSafe(token, known.id, until), `${known.id}`));
      if (outcome === undefined || until.aborted) return;
      if (outcome && outcome.end !== 'done') return failAndLook('safe');
      hideSessionNotification();
      // A tap on that notification may have asked for the check-in's page, which waits behind the nudge's.
      routeRequests.drop(({ route }) => route === 'CheckinArmed');
      const alarm = await findAlarmLeft(token, known);
      if (alarm) await openOutcome({ route: 'AlarmTruth', params: { alarmId: alarm.id } }, key);
      else finish();
    },
  };
}
