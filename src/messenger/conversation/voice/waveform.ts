export const WAVEFORM_BARS = 28;

const SAMPLE = 400;
const STEP = 7;
const WRAP = 2 ** 32;

/**
 * Heights in percent, made from the beginning of the sound as text: the same sound has the same picture on every phone.
 * The products are rounded to double precision: exact arithmetic would give other heights.
 */
export function waveformOf(b64: string): number[] {
  let seed = 0;
  const sample = Math.min(b64.length, SAMPLE);
  for (let at = 0; at < sample; at += STEP) seed = (seed * 31 + b64.charCodeAt(at)) % WRAP;
  return Array.from({ length: WAVEFORM_BARS }, () => {
    seed = (seed * 1103515245 + 12345) % WRAP;
    return 25 + (seed % 71);
  });
}

/** The moving strip while a note is recorded. */
export const recordingBars = (elapsed: number): number[] =>
  Array.from({ length: 20 }, (_, bar) =>
    Math.min(100, 22 + Math.round(46 * Math.abs(Math.sin(elapsed / 240 + 0.7 * bar)))),
  );

const clock = (seconds: number) => `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`;

/** The length of a note, to the nearest second. */
export const noteLength = (durationMs = 0): string => clock(Math.floor(Math.max(0, durationMs) / 1000 + 0.5));
/** The length so far, in full seconds. */
export const elapsedTime = (elapsed: number): string => clock(Math.floor(elapsed / 1000));
