/*
 * Checks when a page asked for by code that is no screen reaches the library's `navigate`. The ref
 * is the real one, but its `isReady` answers from the variable below and its `navigate` is a mock,
 * so no stack has to be rendered. Fake timers drive the polling and the settling.
 */
import { navigateRoot, navigateRootWhenReady, navigationRef } from './root';

let isReady: boolean;
const navigate = jest.fn();

beforeEach(() => {
  jest.useFakeTimers();
  navigate.mockClear();
  jest.spyOn(navigationRef, 'isReady').mockImplementation(() => isReady);
  Object.assign(navigationRef, { navigate });
});
afterEach(() => jest.useRealTimers());

const opened = () => navigate.mock.calls.map(([route]) => route);

test('a page that is asked for at once opens at once or never', () => {
  isReady = false;
  navigateRoot('Account');
  isReady = true;
  jest.runAllTimers();
  navigateRoot('Shout');
  expect(opened()).toEqual(['Shout']);
});

// The stack is looked for every 100 ms, and the page opens 350 ms after the look that finds it.
// Ready at 3010 is seen at 3100 and opens at 3450; ready at 119950 is seen by the last of 1200
// polls, at 120000, and opens at 120350.
test.each([
  ['at once', 0, 350],
  ['after a gate of a few seconds', 3010, 3450],
  ['at the last look', 119950, 120350],
])('a page that may wait opens when the stack has settled: %s', (_, readyAfter, opensAfter) => {
  isReady = readyAfter === 0;
  navigateRootWhenReady('Account');
  jest.advanceTimersByTime(readyAfter);
  isReady = true;
  jest.advanceTimersByTime(opensAfter - readyAfter - 1);
  expect(opened()).toEqual([]);
  jest.advanceTimersByTime(1);
  expect(opened()).toEqual(['Account']);
});

test('a gate within the settling drops it, and two minutes without a stack do', () => {
  isReady = true;
  navigateRootWhenReady('Account');
  // `navigateRoot` asks `isReady` once more after the 350 ms. With the stack gone by then it does
  // nothing, and no new polling begins.
  isReady = false;
  jest.advanceTimersByTime(350);
  navigateRootWhenReady('Shout');
  jest.advanceTimersByTime(120001);
  isReady = true;
  jest.runAllTimers();
  expect(opened()).toEqual([]);
});
