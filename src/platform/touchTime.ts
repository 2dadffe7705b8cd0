declare const performance: { now(): number };

/** A touch never waits longer; a time further off was not taken from this clock. */
const LONGEST_WAIT_MS = 20_000;

/** The clock of touches. Nobody can set it, unlike that of `Date.now()`. */
export const touchClock = (): number => performance.now();

/** The time that a touch's event brings along; now, if that cannot be right. */
export function readTouchTime(timestamp = Number.NaN): number {
  const now = touchClock();
  const waited = now - timestamp;
  return waited >= 0 && waited <= LONGEST_WAIT_MS ? timestamp : now;
}
