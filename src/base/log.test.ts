import { cleanText, log } from './log';

test.each([
  ['/messages/devices/u-1.abc/claim -> 500', '/messages/devices/<redacted> -> 500'],
  ['/messages/devices/prekeys/count?deviceId=u-1 -> 404', '/messages/devices/<redacted> -> 404'],
  ['/messages/resolve?username=jane_e -> 404', '/messages/resolve?<redacted> -> 404'],
  ['user 123e4567-E89B-12d3-a456-426614174000 left', 'user <id> left'],
  ['no answer for +44 7700 900123 after 12000 ms', 'no answer for <number> after 12000 ms'],
  [`Unexpected token 'M', "Marisol is"... is not valid JSON`, `Unexpected token 'M', <text>... is not valid JSON`],
  [`key ${'0f'.repeat(32)}!`, 'key <redacted>!'],
  ['ab '.repeat(100), 'ab '.repeat(100).slice(0, 160)],
])('%s becomes %s', (text, expected) => {
  expect(cleanText(text)).toBe(expected);
});

test('a line has its area first, and of a failure only what names nobody', () => {
  const said = jest.spyOn(console, 'warn').mockImplementation(() => {});
  log.warn('send', 'a text was lost', new Error('no line to "Noor"'));
  log.warn('send', 'a text was lost', { name: 'Noor' });
  log.warn('send', 'a text was lost');
  expect(said.mock.calls).toEqual([
    ['[send] a text was lost:', 'no line to <text>'],
    ['[send] a text was lost:', 'object'],
    ['[send] a text was lost'],
  ]);
});
