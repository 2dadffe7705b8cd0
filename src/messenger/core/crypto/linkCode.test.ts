import { safetyFingerprint } from './certificates';
import { formatLinkCode, LINK_WINDOW_MS, linkCode, linkCodeForWindow, linkCodeMatches } from './linkCode';

const [one, other] = ['11'.repeat(32), 'aa'.repeat(32)] as const;

test('both devices work out the same code, the one every client shows', () => {
  expect(linkCodeForWindow(one, other, 9000000)).toBe('638238');
  expect(linkCodeForWindow(other, one, 9000000)).toBe('638238');
  expect(linkCodeForWindow(one, other, 9000007)).toBe('054977');
});

test('a code stays good until the end of the window after its own', () => {
  const start = 9000000 * LINK_WINDOW_MS;
  const code = linkCode(one, other, start + LINK_WINDOW_MS - 1);
  expect(code).toBe('638238');
  expect(linkCodeMatches(other, one, code, start + 2 * LINK_WINDOW_MS - 1)).toBe(true);
  expect(linkCodeMatches(other, one, code, start + 2 * LINK_WINDOW_MS)).toBe(false);
  expect(linkCodeMatches(other, one, formatLinkCode(code), start)).toBe(false);
});

test.each([
  ['054977', '054 977'],
  ['12345', '12345'],
  ['12a456', '12a456'],
  ['', ''],
])('%s is shown as %s', (code, shown) => expect(formatLinkCode(code)).toBe(shown));

test('the safety fingerprint is the same for both ends', () => {
  expect(safetyFingerprint(one, other)).toBe('695fc6be571e4d26987759a88127ad83af90275195248b0f1dbefd994ee4c93f');
  expect(safetyFingerprint(other, one)).toBe(safetyFingerprint(one, other));
});
