/** How long one "available now" badge lasts. */
export const AVAILABLE_HOURS = 4;
/** The back end's reminder comes this long before the badge ends. */
export const REMIND_MINUTES = 15;

const MINUTE_MS = 60000;

export interface RingState {
  on: boolean;
  leftMs: number;
  /** The share of the whole time that is left. */
  fraction: number;
  label: string;
}

/** The ring that shows how much of the badge's time is left. */
export function ringState(expiresAt: string | null | undefined, now: number): RingState {
  const end = Date.parse(expiresAt ?? '');
  const leftMs = Number.isNaN(end) ? 0 : Math.max(0, end - now);
  const minutes = Math.ceil(leftMs / MINUTE_MS);
  return {
    on: leftMs > 0,
    leftMs,
    fraction: Math.min(1, leftMs / (AVAILABLE_HOURS * 60 * MINUTE_MS)),
    label: minutes >= 60 ? `${Math.floor(minutes / 60)}h ${minutes % 60}m` : `${minutes}m`,
  };
}
