import { useRoute } from '@react-navigation/native';
import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { hideSessionNotification, showSessionNotification } from '#/api/checkinNotification';
import { withTimeLimit } from '#/api/http';
import { holds, openOutcome, openRoute } from '#/navigation';
import { useChange, useLoaded } from '#/ui/loading';
import { type Alarm, getCurrentAlarm } from '../alarm/client';
import { ownAlarm } from '../alarm/ownAlarm';
import { isLive } from '../alarm/rules';
import { useNeedsSession } from '../alarm/useNeedsSession';
import { useFailure } from '../useFailure';
import { useWayOutOnceDone } from '../useWayOut';
import { type CheckinSession, endCheckin, extendCheckin, getCurrentCheckin } from './client';
import { lastCheckin } from './lastCheckin';

const reopen = () => openRoute('CheckinArmed');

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

/**
 * The user's check-in and what she can do with it; `leave` is called a moment after she has ended it. The phone's own
 * notification follows every record that comes in.
 */
export function useCheckin(leave: () => void) {
  const { token } = useAuth();
  const { key } = useRoute();
  const { value, hasFailed, isLoading, reload, lookUp, put } = useLoaded(getCurrentCheckin);
  // Nothing that is held may vanish from under the finger, neither when the session ends nor when the check-in does.
  const [shown, setShown] = useState<CheckinSession | null | undefined>(() => lastCheckin.get() ?? undefined);
  const [isDone, setDone] = useState(false);
  const isHeld = useSyncExternalStore(holds.subscribe, holds.isUnderFinger);
  const checkin = value === undefined || isDone || (isHeld && !value) ? shown : value;
  if (checkin !== shown) setShown(checkin);
  useNeedsSession(checkin?.address);
  // Neither waits for the other: "I'm safe" counts at once, even where added time is still on its way.
  const adding = useChange();
  const ending = useChange();
  const hasEnded = useRef(false);
  useWayOutOnceDone(isDone, leave);
  const notEnded = useFailure<true>(`end ${checkin?.id}`, reopen);
  // A later end tells that the time was added after all.
  const notAdded = useFailure<true>(`extend ${checkin?.id} ${checkin?.due_at}`, reopen);

  useEffect(() => {
    if (checkin?.state === 'running' && !isDone) showSessionNotification(checkin, token);
    else if (checkin !== undefined) hideSessionNotification();
  }, [checkin, token, isDone]);

  const clear = () => {
    notEnded.clear();
    notAdded.clear();
  };
  /** It may arrive yet, and then the next record tells. */
  const failAndLook = (failure: typeof notEnded) => {
    failure.fail(true);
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
    /** She has just ended it. */
    isDone,
    /** Something on the page is being held: the page must not change its form. */
    isHeld,
    failed: notEnded.failure ? ('safe' as const) : notAdded.failure && ('addTime' as const),

    async addTime(minutes: number) {
      if (!token) return;
      clear();
      const known = checkin ?? (await lookUp());
      if (known === undefined) return failAndLook(notAdded);
      const outcome = known && (await adding.make(extendCheckin(token, known, minutes), `${known.due_at} ${minutes}`));
      if (!outcome || hasEnded.current) return;
      if (outcome.end === 'done') put(outcome.answer);
      else failAndLook(notAdded);
    },

    async sayIAmSafe() {
      if (!token) return;
      clear();
      const known = checkin ?? (await lookUp());
      if (known === undefined) return failAndLook(notEnded);
      // Null where none is running.
      const until = ownAlarm.untilNextRaise();
      const outcome = known && (await ending.make(endCheckin(token, known.id, until), `${known.id}`));
      if (outcome === undefined || until.aborted) return;
      if (outcome && outcome.end !== 'done') return failAndLook(notEnded);
      hasEnded.current = true;
      hideSessionNotification();
      const alarm = await findAlarmLeft(token, known);
      if (alarm) await openOutcome({ route: 'AlarmTruth', params: { alarmId: alarm.id } }, key);
      else setDone(true);
    },
  };
}
