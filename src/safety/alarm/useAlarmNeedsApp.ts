import { useEffect, useState, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { ignoreFailure } from '#/inBackground';
import { onAppActive } from '#/platform/appState';
import { readAlarm } from './client';
import { ownAlarm } from './ownAlarm';

const LOOK_AGAIN_MS = 20_000;

/**
 * Whether an alarm of the user's own needs the app, so that it must not be closed for an update. With `isAsked` the back
 * end is asked once before the answer is no, and again and again from then on: a check-in may run out meanwhile.
 */
export function useAlarmNeedsApp(isAsked: boolean): boolean {
  const { token } = useAuth();
  const { raises, live } = useSyncExternalStore(ownAlarm.subscribe, ownAlarm.get);
  const [isAnswered, setAnswered] = useState(false);

  useEffect(() => {
    if (!isAsked || !token) return setAnswered(false);
    let isOver = false;
    const ask = () =>
      readAlarm(token)
        .then(ownAlarm.note)
        .catch(ignoreFailure)
        .finally(() => isOver || setAnswered(true));
    void ask();
    const timer = setInterval(ask, LOOK_AGAIN_MS);
    const stop = onAppActive((isActive) => void (isActive && ask()));
    return () => {
      isOver = true;
      clearInterval(timer);
      stop();
    };
  }, [isAsked, token]);

  return raises > 0 || (token !== null && (live !== null || (isAsked && !isAnswered)));
}

/** A raise is under way, whatever page is in front. */
export const useIsRaising = () => useSyncExternalStore(ownAlarm.subscribe, () => ownAlarm.get().raises > 0);
