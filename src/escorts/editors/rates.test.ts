import { type RateRow, readAmount, unreadablePrices, withChanged } from './rates';

test.each([
  ['120', 120],
  ['12.5', 13],
  ['12,50', 13],
  ['1,200', 1200],
  ['1.200', 1200],
  ['1.200,50', 1201],
  ['£ 1 250', 1250],
  ['', null],
  ['.', null],
  ['ask me', null],
  ['1.2.3', null],
  ['150-200', null],
  ['from 150', 150],
])('"%s" is the amount %s', (text, amount) => {
  expect(readAmount(text)).toBe(amount);
});

test('a row that was typed into keeps its place, and a new one stands last', () => {
  const [one, two, three] = [0, 1, 2].map((key) => ({ key, label: String(key), incall: '', outcall: '' })) as [
    RateRow,
    RateRow,
    RateRow,
  ];
  const typed = { ...one, label: 'typed' };
  expect(withChanged([one, two], [three, typed])).toEqual([typed, two, three]);
  expect(unreadablePrices({ ...one, incall: '150-200', outcall: ' ' })).toEqual(['incall']);
});
