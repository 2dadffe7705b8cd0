import { useEffect, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { hideSessionNotification, showSessionNotification } from '#/api/checkinNotification';
import { openRoute } from '#/navigation';
import { useLoaded } from '#/ui/loading';
import { useNeedsSession } from '../alarm/useNeedsSession';
import { useFailure } from '../useFailure';
import { addTime, endSafely } from './actions';
import { getCurrentCheckin } from './client';
import { lastCheckin } from './lastCheckin';

/**
 * The user's check-in and what she can do with it; `onSafe` leaves the page once it has ended. The phone's own
 * notification follows every record that comes in.
 */
export function useCheckin(onSafe: () => void) {
  const { token } = useAuth();
  const { value, hasFailed, isLoading, reload, put } = useLoaded(getCurrentCheckin);
  const [before] = useState(lastCheckin.get);
  const checkin = value === undefined ? (before ?? undefined) : value;
  useNeedsSession(checkin?.address);
  const [isBusy, setBusy] = useState(false);
  const { failure, fail, clear } = useFailure<'addTime' | 'safe'>(`checkin ${checkin?.id}`, () =>
    openRoute('CheckinArmed'),
  );

  useEffect(() => {
    if (checkin?.state === 'running') showSessionNotification(checkin, token);
    else if (checkin !== undefined) hideSessionNotification();
  }, [checkin, token]);

  const failAndLook = (action: 'addTime' | 'safe') => {
    fail(action);
    // It may arrive yet, and then the next record tells.
    void reload();
  };

  return {
    checkin,
    hasFailed,
    isLoading,
    reload,
    isBusy,
    failed: failure,

    async addTime(minutes: number) {
      if (!token || isBusy) return;
      setBusy(true);
      clear();
      await addTime(token, checkin, minutes).then(put, () => failAndLook('addTime'));
      setBusy(false);
    },

    async sayIAmSafe() {
      if (!token) return;
      // A hold may have begun before the time was added; who completed it must not believe that it counts.
      if (isBusy) return fail('safe');
      setBusy(true);
      clear();
      if (await endSafely(token, checkin)) {
        hideSessionNotification();
        return onSafe();
      }
      failAndLook('safe');
      setBusy(false);
    },
  };
}
