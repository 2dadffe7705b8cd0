import { touchClock } from '#/platform/touchTime';
import { createSteadyHold } from './steadyHold';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const button = { left: 20, right: 300, top: 500, bottom: 556 };
const at = (y: number, id = 'thumb') => ({ id, x: 100, y, at: touchClock() });

function setUp(area?: typeof button) {
  const onHold = jest.fn();
  const hold = createSteadyHold({ start() {}, tick() {}, giveUp() {}, complete() {} });
  // It is measured a moment after the finger has come down.
  hold.configure({ onHold, isDisabled: false, measure: (tell) => area && setTimeout(() => tell(area), 20) });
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
