import { identifierIn, isSameSubject } from './subjects';

test.each([
  ['phone', '\u202a141 07700 900123\u202c', '07700 900123'],
  ['phone', '#31#07700 900123', '07700 900123'],
  ['email', ' mailto:dan@example.com. ', 'dan@example.com'],
  ['email', '\u200bdan@example.com\u200d', 'dan@example.com'],
  ['email', '<dan@example.com>,', 'dan@example.com'],
  ['email', 'mailto:dan@example.com?subject=Tonight', 'dan@example.com'],
  ['username', '\u2068dan_the_man\u2069', 'dan_the_man'],
  ['username', 'https://example.com/profiles/dan_the_man/', 'dan_the_man'],
  ['username', 'https://example.com/@dan?from=/share', '@dan'],
  ['username', ' dave/london ', 'dave/london'],
  ['username', 'dan#1234', 'dan#1234'],
  ['username', 'dan.', 'dan.'],
] as const)('of the %s %j, %j is searched', (type, typed, searched) => {
  expect(identifierIn(type, typed)).toBe(searched);
});

test('a client is the same one however his number was typed', () => {
  const typed = { type: 'phone', value: '07700 900-123' };
  expect(isSameSubject(typed, { type: 'phone', value: '+447700900123' })).toBe(true);
  expect(
    isSameSubject({ type: 'email', value: 'mailto:Dan@example.com' }, { type: 'email', value: 'dan@example.com' }),
  ).toBe(true);
  expect(isSameSubject(typed, { type: 'username', value: '07700 900-123' })).toBe(false);
  expect(isSameSubject(typed, { type: 'phone', value: '07700 90012' })).toBe(false);
});
