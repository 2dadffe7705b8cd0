declare const performance: { now(): number };

/** Below this, a number of milliseconds would be a day of 1973. */
const SECONDS_END_AT = 1e11;
/** Two clocks that were read a moment apart. */
const TOLERANCE_MS = 2000;

/** A time stamp of the relay in milliseconds, whatever its unit; undefined where there is none. */
export function relayTime(stamp: unknown): number | undefined {
  const time = typeof stamp === 'string' ? Date.parse(stamp) : stamp;
  if (typeof time !== 'number' || !Number.isFinite(time) || time <= 0) return undefined;
  return time < SECONDS_END_AT ? time * 1000 : time;
}

/** An HTTP answer carries its time in whole seconds. */
const SECOND_MS = 1000;
/** What answers calls may have another clock than the relay. What is just arriving must never seem old. */
const SERVERS_APART_MS = 2 * 60_000;

/**
 * Tells how long the relay has held what it stamped with its time. Its clock and the phone's may be hours apart, so the
 * fastest frame so far counts as not held at all. How old the first ones are, the answers of the same back end tell, to
 * within two minutes: one is there before any frame.
 */
export function createRelayClock() {
  /** How far the phone's clock is ahead, including the time that the fastest frame took. */
  let ahead = Number.POSITIVE_INFINITY;
  /** Stands still while the phone sleeps, but nobody can set it. */
  const drift = () => Date.now() - performance.now();
  let lastDrift = drift();
  let unexplained = 0;

  return {
    /** `date` is the header of an answer that was written between these two times of the phone's clock. */
    noteAnswer(date: string | null, askedAt: number, answeredAt: number) {
      const writtenAt = relayTime(date);
      if (writtenAt === undefined || answeredAt < askedAt) return;
      const most = answeredAt - writtenAt + SERVERS_APART_MS;
      if (ahead > most || ahead < askedAt - writtenAt - SECOND_MS) ahead = most;
      unexplained = 0;
      lastDrift = drift();
    },

    ageOf(sentAt: number | undefined): () => number {
      if (sentAt === undefined) return () => 0;
      const difference = Date.now() - sentAt;
      unexplained += drift() - lastDrift;
      lastDrift = drift();
      // Where the clocks have parted, the phone has slept, or somebody has set its clock. After the latter, every frame
      // seems older by just that much.
      const isClockSet = unexplained > TOLERANCE_MS && Math.abs(difference - ahead - unexplained) < TOLERANCE_MS;
      ahead = isClockSet ? difference : Math.min(ahead, difference);
      if (difference - ahead < TOLERANCE_MS) unexplained = 0;
      // Asked later, when more is known.
      return () => difference - ahead;
    },
  };
}
