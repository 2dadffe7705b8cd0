import { useSyncExternalStore } from 'react';

const MINUTE_MS = 60 * 1000;

const startOfToday = () => new Date().setHours(0, 0, 0, 0);

function everyMinute(listener: () => void) {
  const timer = setInterval(listener, MINUTE_MS);
  return () => clearInterval(timer);
}

/** When today began. A page that is open at midnight is drawn again. */
export const useToday = (): number => useSyncExternalStore(everyMinute, startOfToday);
