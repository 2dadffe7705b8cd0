import { customMinutes, figureOf, untilNextFigure, urgencyOf } from './rules';

test.each([
  ['', 5],
  ['3', 5],
  ['045', 45],
  ['999', 720],
])('typing %j asks for %i minutes', (text, minutes) => expect(customMinutes(text)).toBe(minutes));

test.each([
  [0, '0:00', 'danger'],
  [59_900, '0:59', 'danger'],
  [60_000, '1:00', 'danger'],
  [60_001, '1:00', 'warn'],
  [300_000, '5:00', 'warn'],
  [300_001, '5:00', 'accent'],
  [545_000, '9:05', 'accent'],
  [7_500_000, '125:00', 'accent'],
])('%i ms read %s in %s', (left, figure, colour) => {
  expect([figureOf(left), urgencyOf(left)]).toEqual([figure, colour]);
});

test('the figure is looked at again as soon as it has changed', () => {
  for (const left of [300_000, 59_001, 400]) {
    const pause = untilNextFigure(left);
    expect(figureOf(left - pause + 1)).toBe(figureOf(left));
    if (left > pause) expect(figureOf(left - pause)).not.toBe(figureOf(left));
  }
});
