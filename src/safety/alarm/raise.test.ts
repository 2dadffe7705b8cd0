/**
 * Drives raises from the hold or the direct call down to a mocked request, and checks the page
 * they lead to and what the shared store then knows. Raising and reading go to separate mocks, so
 * that a raise can fail while a read still finds an alarm. Time is faked, because the pause
 * between holds and the lag of reads are counted in it. The store and the hold's lock live in the
 * modules and outlast a test, so they are brought back to rest around each one.
 */
const mockSession = { isOver: false };
const mockRaise = jest.fn();
const mockRead = jest.fn();
jest.mock('#/api/client', () => ({
  isSessionOver: () => mockSession.isOver,
  // Only the path of a raise reaches mockRaise, with its check-in or null; every other request
  // counts as a read.
  apiRequest: async (path: string, { body }: { body?: { session_id: string | null } }) => ({
    alarm: await (path === '/alarms' ? mockRaise(body?.session_id) : mockRead()),
  }),
}));
jest.mock('#/navigation', () => ({
  emergencyCard: { route: 'NineNineNine' },
  holds: jest.requireActual('#/navigation/holds').holds,
  openOutcome: jest.fn((outcome) => outcome),
  order: { tell: jest.fn() },
}));
jest.mock('#/platform/feedback', () => ({ vibrate: jest.fn() }));

import { openOutcome } from '#/navigation';
import { vibrate } from '#/platform/feedback';
import type { Alarm } from './client';
import { ownAlarm, readOwnAlarm } from './ownAlarm';
import { PANIC_REENTRY_MS, raise, raisePanicAlarm } from './raise';

const start = Date.parse('2026-05-01T20:00:00Z');
const at = (seconds: number) => new Date(start + seconds * 1000).toISOString();
const alarm: Alarm = { id: 'a1', state: 'active', raised_at: at(0), now: at(0), recipients: [] };
const status = { route: 'AlarmTruth', params: { alarmId: 'a1' } };

beforeEach(() => {
  jest.clearAllMocks();
  jest.useFakeTimers({ now: start });
  mockSession.isOver = false;
  mockRead.mockResolvedValue(null);
  // Takes away the live alarm and the unconfirmed raise that the test before may have left in the
  // store.
  ownAlarm.apply({ t: 'signedOut' });
});
afterEach(() => {
  // The lock on the hold opens only when its timer fires. If the timer were dropped with the fake
  // clock, the next test's hold would be ignored.
  jest.runAllTimers();
  jest.useRealTimers();
});

test('the tab bar raises one alarm at a time, and none right after another', async () => {
  let answer: (alarm: Alarm) => void = () => {};
  // The answer is held open, so that the second hold falls into the time in which the first is
  // still waiting.
  mockRaise.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const first = raisePanicAlarm('token');
  await raisePanicAlarm('token');
  answer(alarm);
  await first;
  // openOutcome is given the promise of a page, not the page, so its argument has to be awaited.
  expect(await jest.mocked(openOutcome).mock.lastCall?.[0]).toEqual(status);

  // The pause runs from the answer, not from the start of the hold. One millisecond before its end
  // a hold still does nothing, not even vibrate.
  jest.advanceTimersByTime(PANIC_REENTRY_MS - 1);
  await raisePanicAlarm('token');
  for (const once of [mockRaise, vibrate, openOutcome]) expect(once).toHaveBeenCalledTimes(1);

  jest.advanceTimersByTime(1);
  mockRaise.mockResolvedValueOnce(alarm);
  await raisePanicAlarm('token');
  expect(mockRaise).toHaveBeenCalledTimes(2);
});

test.each([
  ['before', () => (mockSession.isOver = true)],
  [
    'by the answer',
    () =>
      mockRaise.mockImplementationOnce(async () => {
        // The session ends while the request is out, so the raise has already been recorded and
        // must be wiped again.
        mockSession.isOver = true;
        throw new Error();
      }),
  ],
])('a hold whose session has ended %s leads to the emergency number and leaves nothing behind', async (_, end) => {
  end();
  await raisePanicAlarm('token');
  expect(await jest.mocked(openOutcome).mock.lastCall?.[0]).toEqual({ route: 'NineNineNine' });
  expect(ownAlarm.get().unconfirmedRaise).toBeNull();
});

test('who raises the same alarm again waits for the one that is out', async () => {
  mockRaise.mockResolvedValue(alarm);
  // The third has no check-in and so a key of its own: three calls make two requests, and all
  // three lead to the same page.
  const outcomes = [raise('token', 'c1'), raise('token', 'c1'), raise('token')];
  expect(await Promise.all(outcomes)).toEqual(outcomes.map(() => status));
  // An alarm tied to a check-in says where she is; one without it cannot stand in for that.
  expect(mockRaise.mock.calls).toEqual([['c1'], [null]]);
});

test.each<[string, () => Promise<Alarm | null>]>([
  ['fails', () => Promise.reject(new Error())],
  ['gives no alarm', () => Promise.resolve(null)],
])('a raise that %s is kept', async (_, result) => {
  mockRaise.mockImplementationOnce(result);
  expect(await raise('token', 'c1')).toMatchObject({ route: 'AlarmTruth' });
  // raises is back at 0, so the attempt is over, but its time and check-in stay for the page to
  // tell of.
  expect(ownAlarm.get()).toMatchObject({ unconfirmedRaise: { at: start, checkinId: 'c1' }, raises: 0 });
});

test('a raise whose answer is lost leads to the alarm that is out', async () => {
  mockRaise.mockRejectedValueOnce(new Error());
  // The raise itself fails, but a read finds the alarm. The page then carries its id, as after an
  // ordinary answer.
  mockRead.mockResolvedValue(alarm);
  expect(await raise('token')).toEqual(status);
  expect(ownAlarm.get()).toMatchObject({ unconfirmedRaise: null, live: alarm });
});

test('for half a minute after a raise, reads that do not know its alarm take it off no page', async () => {
  mockRaise.mockResolvedValue(alarm);
  await raise('token');
  // After 29 seconds an empty read may still be behind and is not believed; two seconds later, at
  // 31, the same answer takes the alarm away.
  jest.advanceTimersByTime(29_000);
  await readOwnAlarm('token');
  expect(ownAlarm.get().live).toEqual(alarm);
  jest.advanceTimersByTime(2000);
  await readOwnAlarm('token');
  expect(ownAlarm.get().live).toBeNull();
});

test('a raise that has failed is still known after a restart', async () => {
  await jest.isolateModulesAsync(async () => {
    const { storage } = require('#/platform/storage') as typeof import('#/platform/storage');
    // Written before ownAlarm is required, since that module looks into the storage only while it
    // loads.
    await storage.set('kestrava_unconfirmed_raise', JSON.stringify({ at: start, checkinId: 'c1' }));
    const app = require('./ownAlarm') as typeof import('./ownAlarm');
    // Moves no time, but lets the promises of that first look into the storage run to their end.
    await jest.advanceTimersByTimeAsync(0);
    expect(app.ownAlarm.get().unconfirmedRaise).toEqual({ at: start, checkinId: 'c1' });
  });
});
