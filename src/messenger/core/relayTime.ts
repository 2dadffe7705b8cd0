/** Below this, a number of milliseconds would be a day of 1973. */
const SECONDS_END_AT = 1e11;

/** A time stamp of the relay in milliseconds, whatever its unit; undefined where there is none. */
export function relayTime(stamp: unknown): number | undefined {
  const time = typeof stamp === 'string' ? Date.parse(stamp) : stamp;
  if (typeof time !== 'number' || !Number.isFinite(time) || time <= 0) return undefined;
  return time < SECONDS_END_AT ? time * 1000 : time;
}
