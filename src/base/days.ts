const DAY_MS = 86_400_000;

/** The midnight before this moment, where the phone is. */
export const startOfDay = (time: number): number => new Date(time).setHours(0, 0, 0, 0);

/** Calendar days between two moments; one with a change of the clocks, of 23 or 25 hours, is one, too. */
export const daysBetween = (earlier: number, later: number): number =>
  Math.round((startOfDay(later) - startOfDay(earlier)) / DAY_MS);

/**
 * A day or a moment in English, as these fields say; null for what is no date. A day without an hour is that day wherever
 * the phone is. An `Intl.DateTimeFormat` that was kept would stay in the time zone in which it was made.
 */
export function writeDate(text: string, fields: Intl.DateTimeFormatOptions): string | null {
  const date = new Date(text);
  if (Number.isNaN(date.getTime())) return null;
  const timeZone = /^\d{4}-\d{2}-\d{2}$/.test(text) ? 'UTC' : undefined;
  return date.toLocaleString('en-GB', { ...fields, timeZone });
}
