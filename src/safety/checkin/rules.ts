const SECOND_MS = 1000;
const MINUTE_MS = 60 * SECOND_MS;

/** Minutes that can be added to a running check-in. */
export const EXTEND_MINUTES = [15, 30, 60] as const;

/** Minutes that a check-in can be started for with one tap. */
export const CHECKIN_DURATIONS = [30, 60, 90] as const;
const SHORTEST = 5;
const LONGEST = 720;

/** The typed length of a check-in, held to what the back end takes. */
export const customMinutes = (text: string) => Math.min(LONGEST, Math.max(SHORTEST, Number.parseInt(text, 10) || 0));

/** Minutes and seconds as they stand in the ring: 9:05, 125:00. */
export function figureOf(leftMs: number): string {
  const seconds = Math.floor((leftMs % MINUTE_MS) / SECOND_MS);
  return `${Math.floor(leftMs / MINUTE_MS)}:${String(seconds).padStart(2, '0')}`;
}

/** The theme colour that says how near the end is. */
export function urgencyOf(leftMs: number): 'danger' | 'warn' | 'accent' {
  if (leftMs <= MINUTE_MS) return 'danger';
  return leftMs <= 5 * MINUTE_MS ? 'warn' : 'accent';
}

/** How long the figure stands still: until just past the next whole second. */
export const untilNextFigure = (leftMs: number) => (leftMs % SECOND_MS) + 1;
