import { useEffect, useState, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { onAppActive } from '#/platform/appState';
import { push } from '#/platform/push';
import { safetyLine } from '../strip/safetyLine';
import { ownAlarm } from './ownAlarm';

const LOOK_AGAIN_MS = 20_000;

/**
 * Whether an alarm or a running check-in needs the app, so that it must not be closed for an update. With `isAsked` the back
 * end is asked once before the answer is no, and again and again from then on: a check-in may run out meanwhile. An answer
 * that does not come holds nothing back.
 */
export function useSafetyNeedsApp(isAsked: boolean): boolean {
  const { token } = useAuth();
  const { live } = useSyncExternalStore(ownAlarm.subscribe, ownAlarm.get);
  const [needs, setNeeds] = useState(true);

  useEffect(() => {
    if (!isAsked || !token) return setNeeds(true);
    let isCurrent = true;
    const ask = async () => {
      await safetyLine.refresh(token);
      const { kind } = safetyLine.get();
      if (isCurrent) setNeeds(kind !== 'idle' && kind !== 'error');
    };
    void ask();
    const timer = setInterval(ask, LOOK_AGAIN_MS);
    const stops = [onAppActive((isActive) => void (isActive && ask())), push.onReceived(() => void ask())];
    return () => {
      isCurrent = false;
      clearInterval(timer);
      for (const stop of stops) stop();
    };
  }, [isAsked, token]);

  return token !== null && (live !== null || (isAsked && needs));
}
