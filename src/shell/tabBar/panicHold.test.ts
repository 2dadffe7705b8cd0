import { touchClock } from '#/platform/touchTime';
import { createPanicHold } from './panicHold';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const at = (x: number, y = 0, id = 'thumb') => ({ id, x, y, at: touchClock() });

function setUp() {
  const log: string[] = [];
  const note = (name: string) => () => void log.push(name);
  const hold = createPanicHold({ fill: note('fill'), drain: note('drain'), empty: note('empty'), tick: note('tick') });
  return {
    log,
    hold,
    down: (touch = at(0)) => hold.down(touch, note('raise')),
    press: () => hold.takePress(touchClock()),
  };
}

test('two seconds raise the alarm, and lifting the finger afterwards presses no tab', () => {
  const { log, hold, down, press } = setUp();
  down();
  jest.advanceTimersByTime(299);
  expect(log).toEqual([]);
  jest.advanceTimersByTime(1700);
  expect(log).toEqual(['fill', 'tick']);
  jest.advanceTimersByTime(1);
  expect(log).toEqual(['fill', 'tick', 'empty', 'raise']);
  hold.up(at(0));
  expect(press()).toBe(true);
  expect(press()).toBe(false);
});

test('a tap stays a tap', () => {
  const { log, hold, down, press } = setUp();
  down();
  jest.advanceTimersByTime(250);
  hold.up(at(0));
  jest.runAllTimers();
  expect(log).toEqual(['drain']);
  expect(press()).toBe(false);
});

test.each([
  ['without slipping', 0, false],
  ['and slipped', 20, true],
])('a press of more than a second, given up %s: no tab is pressed is %s', (_, x, isTaken) => {
  const { hold, down, press } = setUp();
  down();
  jest.advanceTimersByTime(500);
  hold.move(at(x));
  jest.advanceTimersByTime(1200);
  hold.up(at(x));
  expect(press()).toBe(isTaken);
});

test.each([
  [12, -12, 'thumb', true],
  [13, 0, 'thumb', false],
  [0, -13, 'thumb', false],
  [200, 200, 'palm', true],
])('a finger that moves to %i, %i (%s): %s', (x, y, id, raises) => {
  const { log, hold, down } = setUp();
  down();
  hold.move(at(x, y, id));
  jest.runAllTimers();
  expect(log.includes('raise')).toBe(raises);
});

test('a second finger begins the count anew, and its lifting ends it', () => {
  const { log, hold, down } = setUp();
  down();
  jest.advanceTimersByTime(1900);
  down(at(100, 0, 'other'));
  jest.advanceTimersByTime(1900);
  expect(log).not.toContain('raise');
  hold.up(at(100, 0, 'other'));
  jest.runAllTimers();
  expect(log).not.toContain('raise');
});

test('a bar that goes away takes its hold along', () => {
  const { log, hold, down } = setUp();
  down();
  hold.end();
  jest.runAllTimers();
  expect(log).toEqual([]);
});

describe('a busy app', () => {
  const lift = (liftedAt: number) => ({ ...at(0), at: liftedAt });

  test.each([
    ['a tap', 200, false],
    ['a finger that lifted just before two seconds', 1990, false],
    ['a hold', 2010, true],
  ])('hears of %s three seconds late', (_, heldMs, raises) => {
    const { log, hold, down, press } = setUp();
    const downAt = touchClock();
    jest.advanceTimersByTime(3000);
    down(lift(downAt));
    // Timers that are due run before the next touch.
    jest.advanceTimersByTime(40);
    expect(log).toEqual([]);
    hold.up(lift(downAt + heldMs));
    jest.runAllTimers();
    expect(log).toEqual(raises ? ['empty', 'raise'] : ['drain']);
    expect(press()).toBe(raises);
  });

  test.each([
    ['lifted', 200, false],
    ['slid off', 200, false],
    ['lifted', 2100, true],
    ['slid off', 2100, true],
  ])('runs its timers before it hears that the finger %s after %i ms', (what, heldMs, raises) => {
    const { log, hold, down } = setUp();
    const downAt = touchClock();
    down();
    const clock = jest.spyOn(performance, 'now').mockReturnValue(downAt + 4000);
    jest.advanceTimersByTime(1990);
    clock.mockRestore();
    if (what === 'lifted') hold.up(lift(downAt + heldMs));
    else hold.move({ ...at(50), at: downAt + heldMs });
    jest.runAllTimers();
    expect(log.includes('raise')).toBe(raises);
  });

  test('hears of a press before the finger has lifted: after two seconds it opens no tab', () => {
    const { log, hold, down } = setUp();
    const downAt = touchClock();
    jest.advanceTimersByTime(3000);
    down(lift(downAt));
    expect(hold.takePress(downAt + 2500)).toBe(true);
    hold.up(lift(downAt + 2500));
    expect(log).toEqual(['empty', 'raise']);
  });

  test('raises the alarm for a finger that still rests', () => {
    const { log, down } = setUp();
    const downAt = touchClock();
    jest.advanceTimersByTime(2600);
    down(lift(downAt));
    jest.advanceTimersByTime(50);
    expect(log).toContain('raise');
  });
});
