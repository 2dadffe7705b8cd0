import { faultsOf, readAmount } from './rates';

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

test('a row waits to be finished while it lacks its length or its price, or names two in one field', () => {
  const row = { key: 0, label: '1 hour', incall: '200', outcall: '' };
  expect(faultsOf(row)).toEqual([]);
  expect(faultsOf({ ...row, incall: '' })).toEqual(['incall', 'outcall']);
  expect(faultsOf({ ...row, label: ' ' })).toEqual(['label']);
  expect(faultsOf({ ...row, outcall: '250-300' })).toEqual(['outcall']);
  expect(faultsOf({ ...row, label: '', incall: '' })).toEqual([]);
});
