import { colorFor, initialOf } from './people';

test.each([
  ['', 0],
  ['a', 1],
  ['ab', 3],
  // Without 32 bits that wrap around this would be 2.
  ['zzzzzzz', 0],
])('the colour of %j is %i', (id, index) => {
  expect(colorFor(id)).toBe(index);
});

test.each([
  ['@noor', 'N'],
  ['élan', 'É'],
  ['👩‍🎤 Ana', '👩'],
  ['@', '?'],
])('%s begins with %s', (name, initial) => {
  expect(initialOf(name)).toBe(initial);
});
