import { useEffect, useState } from 'react';
import { onAppActive } from '#/platform/appState';

const TICK_MS = 30000;

/** The current time: updated twice a minute, when `anew` changes, and when the app comes back to the front. */
export function useClock(anew?: unknown): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const tick = () => setNow(Date.now());
    tick();
    const timer = setInterval(tick, TICK_MS);
    const stop = onAppActive((isActive) => isActive && tick());
    return () => {
      clearInterval(timer);
      stop();
    };
  }, [anew]);
  return now;
}
