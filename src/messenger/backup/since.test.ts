import { timeSince } from './since';

const MINUTE = 60_000;

test.each([
  [-5, 'now'],
  [59_999, 'now'],
  [MINUTE, '1 minute ago'],
  [5 * MINUTE, '5 minutes ago'],
  [90 * MINUTE, '1 hour ago'],
  [47 * 60 * MINUTE, '1 day ago'],
  [48 * 60 * MINUTE, '2 days ago'],
])('%i ms are "%s"', (passed, text) => {
  expect(timeSince(1e9, 1e9 + passed, 'now')).toBe(text);
});
