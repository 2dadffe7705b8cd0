import { useSyncExternalStore } from 'react';
import { startOfDay } from '#/base/days';
import { onAppActive } from '#/platform/appState';

const MINUTE_MS = 60 * 1000;

const startOfToday = () => startOfDay(Date.now());

/** And when the app comes back: its timers have stood still. */
function everyMinute(listener: () => void) {
  const timer = setInterval(listener, MINUTE_MS);
  const stop = onAppActive(listener);
  return () => {
    clearInterval(timer);
    stop();
  };
}

/** When today began. A page that is open at midnight is drawn again. */
export const useToday = (): number => useSyncExternalStore(everyMinute, startOfToday);
