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

/**
 * Tells how long the relay had a frame that it stamped with this time. Its clock and the phone's may differ, so the
 * fastest frame so far counts as not held at all.
 */
export function createFrameAges() {
  let fastest = Number.POSITIVE_INFINITY;
  /** Stands still while the phone sleeps, but nobody can set it. */
  const drift = () => Date.now() - performance.now();
  let lastDrift = drift();
  let unexplained = 0;

  return (sentAt: number | undefined): (() => number) => {
    if (sentAt === undefined) return () => 0;
    const difference = Date.now() - sentAt;
    unexplained += drift() - lastDrift;
    lastDrift = drift();
    // Where the clocks have parted, the phone has slept, or somebody has set its clock. After the latter, every frame
    // seems older by just that much.
    const isClockSet = unexplained > TOLERANCE_MS && Math.abs(difference - fastest - unexplained) < TOLERANCE_MS;
    fastest = isClockSet ? difference : Math.min(fastest, difference);
    if (difference - fastest < TOLERANCE_MS) unexplained = 0;
    // Asked later, when newer frames may have arrived.
    return () => difference - fastest;
  };
}
