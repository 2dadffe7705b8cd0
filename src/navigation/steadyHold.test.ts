import type { View } from 'react-native';
import { touchClock } from '#/platform/touchTime';
import { areaOf, createSteadyHold } from './steadyHold';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/** As the phone measures it: within its parent, its size, and within the window. */
const button = {
  measure: (tell: (...place: number[]) => void) => tell(0, 0, 280, 56, 20, 500),
} as unknown as View;
const at = (y: number, id = 'thumb') => ({ id, x: 100, y, at: touchClock() });

function setUp(view?: View) {
  const onHold = jest.fn();
  const hold = createSteadyHold({ start() {}, tick() {}, giveUp() {}, complete() {} });
  // It is measured a moment after the finger has come down.
  const measure = areaOf({ current: view ?? null });
  hold.configure({ onHold, isDisabled: false, measure: (tell) => setTimeout(() => measure(tell), 20) });
  return { hold, onHold };
}

test.each([
  ['raises something: a finger that slides far off goes on', undefined, 800, 1900, true],
  ['ends something: a finger may leave it a little', button, 565, 1900, true],
  ['ends something: a finger that slides off lets go', button, 600, 1900, false],
  ['ends something: so does one that slides off at once', button, 600, 10, false],
])('a hold that %s', (_, area, y, slidesAt, isHeld) => {
  const { hold, onHold } = setUp(area);
  hold.onDown(at(530));
  jest.advanceTimersByTime(slidesAt);
  hold.onMove(at(y));
  jest.advanceTimersByTime(2000);
  expect(onHold).toHaveBeenCalledTimes(isHeld ? 1 : 0);
});

test('a finger that has slid off and comes back does not go on holding', () => {
  const { hold, onHold } = setUp(button);
  hold.onDown(at(530));
  jest.advanceTimersByTime(500);
  hold.onMove(at(700));
  hold.onMove(at(530));
  jest.advanceTimersByTime(5000);
  hold.onUp(at(530));
  hold.click(touchClock());
  jest.advanceTimersByTime(5000);
  expect(onHold).not.toHaveBeenCalled();
});

test('of several fingers the last one counts', () => {
  const { hold, onHold } = setUp();
  hold.onDown(at(530));
  hold.onDown(at(540, 'palm'));
  jest.advanceTimersByTime(1000);
  hold.onUp(at(530));
  jest.advanceTimersByTime(1000);
  expect(onHold).toHaveBeenCalledTimes(1);
});
