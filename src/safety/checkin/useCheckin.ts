import { useEffect, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { hideSessionNotification, showSessionNotification } from '#/api/checkinNotification';
import { useLoaded } from '#/ui/loading';
import { addTime, endSafely } from './actions';
import { getCurrentCheckin } from './client';

/**
 * The user's check-in and what she can do with it; `onSafe` leaves the page once it has ended. The phone's own
 * notification follows every record that comes in.
 */
export function useCheckin(onSafe: () => void) {
  const { token } = useAuth();
  const { value: checkin, hasFailed, isLoading, reload, put } = useLoaded(getCurrentCheckin);
  const [isBusy, setBusy] = useState(false);
  const [failed, setFailed] = useState<'addTime' | 'safe' | null>(null);

  useEffect(() => {
    if (checkin?.state === 'running') showSessionNotification(checkin, token);
    else if (checkin !== undefined) hideSessionNotification();
  }, [checkin, token]);

  const fail = (action: typeof failed) => {
    setFailed(action);
    // It may arrive yet, and then the next record tells.
    void reload();
  };

  return {
    checkin,
    hasFailed,
    isLoading,
    reload,
    isBusy,
    failed,

    async addTime(minutes: number) {
      if (!token || isBusy) return;
      setBusy(true);
      setFailed(null);
      await addTime(token, checkin, minutes).then(put, () => fail('addTime'));
      setBusy(false);
    },

    async sayIAmSafe() {
      if (!token) return;
      // A hold may have begun before the time was added; who completed it must not believe that it counts.
      if (isBusy) return setFailed('safe');
      setBusy(true);
      setFailed(null);
      if (await endSafely(token, checkin)) {
        hideSessionNotification();
        return onSafe();
      }
      fail('safe');
      setBusy(false);
    },
  };
}
