import { changeHistory } from './history';

const on = (day: number) => new Date(2030, 2, day, 12).getTime();

test.each([
  ['unchecked', [], null],
  ['unchecked', [on(1)], null],
  ['unchecked', [on(1), on(3), on(9)], 'This has happened 2 times before, last on 3 March.'],
  ['checked', [on(3)], 'This has happened once before, on 3 March.'],
] as const)('%s after %j: %s', (state, changes, text) => {
  expect(changeHistory({ state, changes: [...changes] })).toBe(text);
});
