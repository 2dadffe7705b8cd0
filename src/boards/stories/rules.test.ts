/*
 * Checks the age text on both sides of its steps and the cut of long previews. Each case passes
 * its own now, so the running clock cannot shift a result.
 */
import { previewOf, relativeTime } from './rules';

const MINUTE = 60;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

test.each([
  [-HOUR, 'now'],
  [44, 'now'],
  [50, '1m'],
  [60, '1m'],
  [HOUR - 1, '59m'],
  [HOUR, '1h'],
  [DAY - 1, '23h'],
  [DAY, '1d'],
  [7 * DAY - 1, '6d'],
  [7 * DAY, '1w'],
  [35 * DAY - 1, '4w'],
])('a story of %d seconds is %s old', (seconds, text) => {
  const now = Date.now();
  expect(relativeTime(new Date(now - seconds * 1000).toISOString(), now)).toBe(text);
});

test('an old story shows its date, and one without a readable time shows nothing', () => {
  const now = new Date(2027, 5, 30).getTime();
  // Noon on 25 May is 35.5 days before 30 June, just past the five weeks that still count as
  // weeks.
  expect(relativeTime(new Date(2027, 4, 25, 12).toISOString(), now)).toMatch(/25/);
  expect(relativeTime('soon', now)).toBe('');
});

test('a long story is cut after 280 characters, never within one', () => {
  expect(previewOf('x'.repeat(280))).toBeNull();
  expect(previewOf('x'.repeat(281))).toBe(`${'x'.repeat(280)}…`);
  // The cut at 280 leaves ten trailing spaces, which go before the ellipsis.
  expect(previewOf(`${'x'.repeat(270)}${' '.repeat(20)}y`)).toBe(`${'x'.repeat(270)}…`);
  expect(previewOf(`${'x'.repeat(279)}😀`)).toBe(`${'x'.repeat(279)}…`);
});
