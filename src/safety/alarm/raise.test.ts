const mockSession = { isOver: false };
jest.mock('#/api/client', () => ({ isSessionOver: () => mockSession.isOver }));
jest.mock('#/navigation', () => ({
  emergencyCard: { route: 'NineNineNine' },
  openOutcome: jest.fn(),
  openRoute: jest.fn(),
}));
jest.mock('#/platform/feedback', () => ({ vibrate: jest.fn() }));
jest.mock('./client', () => ({ raiseAlarm: jest.fn() }));

import { openOutcome, openRoute } from '#/navigation';
import { vibrate } from '#/platform/feedback';
import { type Alarm, raiseAlarm } from './client';
import { ownAlarm, reopenFailedRaise } from './ownAlarm';
import { PANIC_REENTRY_MS, raise, raisePanicAlarm } from './raise';

const send = jest.mocked(raiseAlarm);
const start = Date.parse('2026-05-01T20:00:00Z');
const at = (seconds: number) => new Date(start + seconds * 1000).toISOString();
const alarm: Alarm = { id: 'a1', state: 'active', raised_at: at(0), now: at(0), recipients: [] };
const status = { route: 'AlarmTruth', params: { alarmId: 'a1' }, signedOut: true };

beforeEach(() => {
  jest.clearAllMocks();
  jest.useFakeTimers({ now: start });
  mockSession.isOver = false;
  ownAlarm.forget();
});
afterEach(() => {
  jest.runAllTimers();
  jest.useRealTimers();
});

test('the tab bar raises one alarm at a time, and none right after another', async () => {
  let answer: (alarm: Alarm) => void = () => {};
  send.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  const first = raisePanicAlarm('token');
  await raisePanicAlarm('token');
  answer(alarm);
  await first;
  expect(openOutcome).toHaveBeenCalledWith(status);

  jest.advanceTimersByTime(PANIC_REENTRY_MS - 1);
  await raisePanicAlarm('token');
  for (const once of [send, vibrate, openOutcome]) expect(once).toHaveBeenCalledTimes(1);

  jest.advanceTimersByTime(1);
  send.mockResolvedValueOnce(alarm);
  await raisePanicAlarm('token');
  expect(send).toHaveBeenCalledTimes(2);
});

test.each([
  ['before', () => (mockSession.isOver = true)],
  [
    'by the answer',
    () =>
      send.mockImplementationOnce(async () => {
        mockSession.isOver = true;
        throw new Error();
      }),
  ],
])('a hold whose session has ended %s leads to the emergency number and leaves nothing behind', async (_, end) => {
  end();
  await raisePanicAlarm('token');
  expect(openOutcome).toHaveBeenCalledWith({ route: 'NineNineNine' });
  expect(ownAlarm.get().unconfirmed).toBeNull();
});

test('who raises the same alarm again waits for the one that is out', async () => {
  send.mockResolvedValue(alarm);
  const outcomes = [raise('token', 'c1'), raise('token', 'c1'), raise('token')];
  expect(await Promise.all(outcomes)).toEqual(outcomes.map(() => status));
  // An alarm tied to a check-in says where she is; one without it cannot stand in for that.
  expect(send.mock.calls).toEqual([
    ['token', 'c1'],
    ['token', undefined],
  ]);
});

test.each<[string, () => Promise<Alarm | null>]>([
  ['fails', () => Promise.reject(new Error())],
  ['gives no alarm', () => Promise.resolve(null)],
])('a raise that %s is kept, and its page opens again, until one of hers is out', async (_, result) => {
  send.mockImplementationOnce(result);
  expect(await raise('token', 'c1')).toMatchObject({ route: 'AlarmTruth' });
  jest.advanceTimersByTime(60_000);
  ownAlarm.note({ ...alarm, state: 'timed_out' });
  // Raised a minute before this one was meant to go out.
  ownAlarm.note({ ...alarm, raised_at: at(-60), now: at(60) });
  await reopenFailedRaise();
  expect(openRoute).toHaveBeenCalledWith('AlarmTruth');
  expect(ownAlarm.get().unconfirmed).toEqual({ at: start, checkinId: 'c1' });

  // The answer had got lost, not the alarm.
  ownAlarm.note({ ...alarm, raised_at: at(2), now: at(60) });
  expect(ownAlarm.get().unconfirmed).toBeNull();
  await reopenFailedRaise();
  expect(openRoute).toHaveBeenCalledTimes(1);
});
