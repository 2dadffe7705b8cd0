const DAY_MS = 86_400_000;

/** The midnight before this moment, where the phone is. */
export const startOfDay = (time: number): number => new Date(time).setHours(0, 0, 0, 0);

/** Calendar days between two moments; one with a change of the clocks, of 23 or 25 hours, is one, too. */
export const daysBetween = (earlier: number, later: number): number =>
  Math.round((startOfDay(later) - startOfDay(earlier)) / DAY_MS);
