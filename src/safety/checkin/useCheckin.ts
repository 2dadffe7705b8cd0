import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { hideSessionNotification, showSessionNotification } from '#/api/checkinNotification';
import { holds, openRoute, useFrontLevel } from '#/navigation';
import { useChange, useLoaded } from '#/ui/loading';
import { useNeedsSession } from '../alarm/useNeedsSession';
import { useFailure } from '../useFailure';
import { useWayOutOnceDone } from '../useWayOut';
import { type CheckinSession, endCheckin, extendCheckin, getCurrentCheckin } from './client';
import { lastCheckin } from './lastCheckin';

const reopen = () => openRoute('CheckinArmed');

/**
 * The user's check-in and what she can do with it; `leave` is called a moment after she has ended it. The phone's own
 * notification follows every record that comes in.
 */
export function useCheckin(leave: () => void) {
  const { token } = useAuth();
  const { value, hasFailed, isLoading, reload, lookUp, put } = useLoaded(getCurrentCheckin);
  // Nothing that is held may vanish from under the finger, neither when the session ends nor when the check-in does.
  const [shown, setShown] = useState<CheckinSession | null | undefined>(() => lastCheckin.get() ?? undefined);
  const [isDone, setDone] = useState(false);
  const isHeld = useSyncExternalStore(holds.subscribe, holds.isUnderFinger);
  const checkin = value === undefined || isDone || (isHeld && !value) ? shown : value;
  if (checkin !== shown) setShown(checkin);
  useNeedsSession(checkin?.address);
  useFrontLevel(checkin === null && !hasFailed && !isDone ? 'page' : 'safety');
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
      const outcome = known && (await ending.make(endCheckin(token, known.id), known.id));
      if (outcome === undefined) return;
      if (outcome && outcome.end !== 'done') return failAndLook(notEnded);
      hasEnded.current = true;
      hideSessionNotification();
      setDone(true);
    },
  };
}
