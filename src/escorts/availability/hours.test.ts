import { isWellFormed, typedTime, weekOf, windowsOf } from './hours';

test('the week keeps the last window of a day, without seconds, and sends the days that are on', () => {
  const week = weekOf([
    { dayOfWeek: 1, startTime: '10:00:00', endTime: '12:00:00' },
    { dayOfWeek: 1, startTime: '22:00:00', endTime: '02:00:00' },
    { dayOfWeek: 9, startTime: '10:00', endTime: '12:00' },
  ]);
  expect(week[0]).toEqual({ on: false, start: '10:00', end: '22:00' });
  expect(windowsOf(week)).toEqual([{ dayOfWeek: 1, startTime: '22:00', endTime: '02:00' }]);
});

test.each([
  ['9:00', false],
  ['24:00', false],
  ['', false],
  ['00:00', true],
  ['23:59', true],
])('a day that begins at "%s" can be saved: %s', (start, expected) => {
  expect(isWellFormed({ 1: { on: true, start, end: '22:00' } })).toBe(expected);
  expect(isWellFormed({ 1: { on: false, start, end: '22:00' } })).toBe(true);
});

test.each([
  ['1', '1'],
  ['9', '09'],
  ['10', '10'],
  ['930', '09:30'],
  ['103', '10:3'],
  ['1030', '10:30'],
  ['10:30', '10:30'],
  ['9.30', '9:30'],
  ['10:', '10:'],
])('"%s" on a keypad without a colon is the time "%s"', (text, time) => {
  expect(typedTime(text)).toBe(time);
});
