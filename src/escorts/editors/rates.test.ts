import { missingOf, readAmount } from './rates';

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
])('"%s" is the amount %s', (text, amount) => {
  expect(readAmount(text)).toBe(amount);
});

test('a row waits to be finished while it lacks its length or its price', () => {
  const row = { key: 0, label: '1 hour', incall: '200', outcall: '' };
  expect(missingOf(row)).toBeNull();
  expect(missingOf({ ...row, incall: '' })).toBe('price');
  expect(missingOf({ ...row, label: ' ' })).toBe('length');
  expect(missingOf({ ...row, label: '', incall: '' })).toBeNull();
});
