import { createPanicHold } from './panicHold';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

const at = (x: number, y = 0, id = 'thumb') => ({ id, x, y });

function setUp() {
  const log: string[] = [];
  const note = (name: string) => () => void log.push(name);
  const hold = createPanicHold({ fill: note('fill'), drain: note('drain'), empty: note('empty'), tick: note('tick') });
  return { log, hold, down: (touch = at(0)) => hold.down(touch, note('raise')) };
}

test('two seconds raise the alarm, and lifting the finger afterwards presses no tab', () => {
  const { log, hold, down } = setUp();
  down();
  jest.advanceTimersByTime(299);
  expect(log).toEqual([]);
  jest.advanceTimersByTime(1700);
  expect(log).toEqual(['fill', 'tick']);
  jest.advanceTimersByTime(1);
  expect(log).toEqual(['fill', 'tick', 'empty', 'raise']);
  hold.up(at(0));
  expect(hold.takePress()).toBe(true);
  expect(hold.takePress()).toBe(false);
});

test('a tap stays a tap', () => {
  const { log, hold, down } = setUp();
  down();
  jest.advanceTimersByTime(250);
  hold.up(at(0));
  jest.runAllTimers();
  expect(log).toEqual(['drain']);
  expect(hold.takePress()).toBe(false);
});

test.each([
  ['without slipping', at(0), false],
  ['and slipped', at(20), true],
])('a press of more than a second, given up %s: no tab is pressed is %s', (_, end, isTaken) => {
  const { hold, down } = setUp();
  down();
  jest.advanceTimersByTime(500);
  hold.move(end);
  jest.advanceTimersByTime(1200);
  hold.up(end);
  expect(hold.takePress()).toBe(isTaken);
});

test.each([
  [at(12, -12), true],
  [at(13, 0), false],
  [at(0, -13), false],
  [at(200, 200, 'palm'), true],
])('a finger that moves to %j: %s', (touch, raises) => {
  const { log, hold, down } = setUp();
  down();
  hold.move(touch);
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
