import { initialColour, initialOf } from './initial';

test.each([
  ['', '?', '#16a085'],
  [' ', '?', '#2980b9'],
  ['Ann', 'A', '#16a085'],
  ['Ann ', 'A', '#7f8c8d'],
  ['ann', 'A', '#7f8c8d'],
  // The sum runs over 32 bits.
  ['zzzzzzzzzz', 'Z', '#c9a227'],
])('%j is drawn as %s on %s', (name, initial, colour) => {
  expect([initialOf(name), initialColour(name)]).toEqual([initial, colour]);
});

test.each(['🦅', '👩🏽‍🎤', '🇹🇭', 'É', '❤️'])('%s stays whole', (character) => {
  expect(initialOf(`${character} Ploy`)).toBe(character);
});
