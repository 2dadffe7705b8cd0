// Checks what `followScreenshotAccess` makes of the server's answer: the permission passed to the
// native side and the list that `getMyScreenshotApps` returns. The request, the native module and
// the app state are mocked, so each test chooses the answer and plays the move to the background
// or back itself. Jest hoists these mocks above the imports, so `allowances` gets them when it
// loads.
jest.mock('#/api/launcher', () => ({ appScreenshotAccess: jest.fn() }));
jest.mock('#/platform/native/secureScreen', () => ({ secureScreen: { setAppScreenshotsAllowed: jest.fn() } }));
jest.mock('#/platform/appState', () => ({ isAppActive: () => true, onAppActive: jest.fn(() => () => {}) }));

import { appScreenshotAccess, type ScreenshotAccess } from '#/api/launcher';
import { onAppActive } from '#/platform/appState';
import { secureScreen } from '#/platform/native/secureScreen';
import { followScreenshotAccess, getMyScreenshotApps } from './allowances';

const ask = jest.mocked(appScreenshotAccess);
const apps = [{ app_key: 'caveo', until: '2099-01-01T00:00:00Z' }];
/**
 * What the native side was told last is what counts, however many calls came before.
 */
const isAllowed = () => jest.mocked(secureScreen.setAppScreenshotsAllowed)?.mock.lastCall?.[0];
const setActive = (active: boolean) => jest.mocked(onAppActive).mock.lastCall?.[0](active);
/**
 * Lets promises that have resolved run their callbacks without moving the clock.
 */
const settle = () => jest.advanceTimersByTimeAsync(0);

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('an allowance runs until its end and is withdrawn half a second later', async () => {
  ask.mockResolvedValue({ allowed: true, until: new Date(Date.now() + 1000).toISOString(), apps });
  followScreenshotAccess('token');
  await settle();
  expect(isAllowed()).toBe(true);
  expect(getMyScreenshotApps()).toEqual(apps);
  // The end lies 1000 ms ahead and the withdrawal 500 ms after it, so the permission still stands
  // at 1499 and is gone at 1500.
  jest.advanceTimersByTime(1499);
  expect(isAllowed()).toBe(true);
  jest.advanceTimersByTime(1);
  expect(isAllowed()).toBe(false);
});

// In turn: an end that has passed, one that is no date, an `allowed` that is truthy but not `true`
// with `apps` that is no array, and no answer at all.
test.each([
  [{ allowed: true, until: '2001-01-01T00:00:00Z', apps: [] }],
  [{ allowed: true, until: 'soon', apps: [] }],
  [{ allowed: 'yes', apps: {} }],
  [null],
])('%j allows nothing', async (answer) => {
  ask.mockResolvedValue(answer as unknown as ScreenshotAccess);
  followScreenshotAccess('token');
  await settle();
  expect(isAllowed()).toBe(false);
  expect(getMyScreenshotApps()).toEqual([]);
});

test('an empty entry among the allowances is left out: the whole app would fall with it', async () => {
  ask.mockResolvedValue({ allowed: true, apps: [null, ...apps] } as unknown as ScreenshotAccess);
  followScreenshotAccess('token');
  await settle();
  expect(getMyScreenshotApps()).toEqual(apps);
});

test('what was withdrawn when the app left the foreground is not brought back by a late answer', async () => {
  let answer = (_: ScreenshotAccess) => {};
  // Keeps the request open until the test calls `answer`, so that the app can leave the foreground
  // in between.
  ask.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  followScreenshotAccess('token');
  setActive(false);
  answer({ allowed: true, apps });
  await settle();
  expect(isAllowed()).toBe(false);
  expect(getMyScreenshotApps()).toEqual([]);

  // Without an `until` the answer still allows. Coming back to the foreground is enough to get the
  // permission again, with no second call of `followScreenshotAccess`.
  ask.mockResolvedValue({ allowed: true, apps });
  setActive(true);
  await settle();
  expect(isAllowed()).toBe(true);
});
