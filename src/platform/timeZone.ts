import { useSyncExternalStore } from 'react';
import { onAppActive } from './appState';

const DAY_MS = 86_400_000;
let asked = Date.UTC(2010, 0);

/**
 * The script engine keeps the time zone in which it was started, until it has to ask the phone for the hour of a moment that
 * it has not met yet. Each time that the app is left or opened again, it is asked for an earlier one.
 */
export function followTimeZone() {
  onAppActive(() => {
    asked -= DAY_MS;
    new Date(asked).getHours();
  });
}

const offset = () => new Date().getTimezoneOffset();

/** Changes when the phone has gone to another time zone: what was drawn before still shows the hours of the old one. */
export const useTimeZone = (): number => useSyncExternalStore(onAppActive, offset);
