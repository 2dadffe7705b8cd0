import { touchClock } from './touchTime';

/**
 * Counts the milliseconds from now on. A clock that is set back takes nothing away, and neither does the other one, which
 * stands still while the phone sleeps.
 */
export function startCounting(): () => number {
  const [wall, steady] = [Date.now(), touchClock()];
  return () => Math.max(Date.now() - wall, touchClock() - steady);
}
