import { lapseDelay, screenshotAllowedFor } from './rules';

const now = Date.parse('2030-05-01T12:00:00Z');
const until = (minutes: number) => new Date(now + minutes * 60000).toISOString();
const caveo = { app_key: 'caveo', until: until(10) };
const ended = { app_key: 'caveo', until: until(-1) };
const messages = { app_key: 'messages', until: until(10) };

test.each([
  ['Search', false, [caveo], caveo],
  ['Faq', false, [ended, caveo], caveo],
  ['Search', false, [ended], null],
  ['Search', false, [{ ...caveo, until: until(0) }], null],
  ['Search', false, [{ ...caveo, until: 'tomorrow' }], null],
  ['Escorts', false, [caveo, messages], null],
  ['Search', true, [caveo], null],
  ['Search', true, [caveo, messages], messages],
  ['Launcher', false, [caveo], null],
  [undefined, false, [caveo], null],
  ['Shop', false, [], 'always'],
  ['Shop', true, [], null],
  ['Shop', true, [messages], messages],
] as const)('%s with the messenger in front: %s', (route, overlayVisible, allowances, expected) => {
  expect(screenshotAllowedFor(route, overlayVisible, allowances, now)).toEqual(expected);
});

test('a far end is waited for in steps that a timer can hold', () => {
  expect(lapseDelay(until(1), now)).toBe(60500);
  expect(lapseDelay(until(60 * 24 * 60), now)).toBe(2147483000);
});
