/** The server's own clock. Every duration of the stand-in goes by it, so a test can move hours in no time. */
export interface Clock {
  /** Milliseconds since 1970. */
  now(): number;
  offsetMs: number;
}

export function createClock(): Clock {
  return {
    offsetMs: 0,
    now() {
      return Date.now() + this.offsetMs;
    },
  };
}

export const SECOND = 1000;
export const MINUTE = 60 * SECOND;
export const HOUR = 60 * MINUTE;
export const DAY = 24 * HOUR;

/** A time as answers carry it. */
export const iso = (time: number): string => new Date(time).toISOString();
