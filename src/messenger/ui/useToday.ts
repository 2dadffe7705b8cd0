import { useSyncExternalStore } from 'react';
import { startOfDay } from '#/base/days';

const MINUTE_MS = 60 * 1000;

const startOfToday = () => startOfDay(Date.now());

function everyMinute(listener: () => void) {
  const timer = setInterval(listener, MINUTE_MS);
  return () => clearInterval(timer);
}

/** When today began. A page that is open at midnight is drawn again. */
export const useToday = (): number => useSyncExternalStore(everyMinute, startOfToday);
