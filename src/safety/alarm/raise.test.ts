jest.mock('#/navigation', () => ({ openRoute: jest.fn(), openEmergencyCard: jest.fn(), keepRoute: jest.fn() }));
jest.mock('#/platform/feedback', () => ({ vibrate: jest.fn() }));
jest.mock('./client', () => ({ raiseAlarm: jest.fn() }));

import { ApiError } from '#/api/http';
import { openEmergencyCard, openRoute } from '#/navigation';
import { vibrate } from '#/platform/feedback';
import { type Alarm, raiseAlarm } from './client';
import { PANIC_REENTRY_MS, raise, raisePanicAlarm } from './raise';

const send = jest.mocked(raiseAlarm);
const alarm: Alarm = { id: 'a1', state: 'active', recipients: [] };

beforeEach(() => {
  jest.clearAllMocks();
  jest.useFakeTimers();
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
  expect(openRoute).toHaveBeenCalledWith('AlarmTruth', { alarmId: 'a1' });

  jest.advanceTimersByTime(PANIC_REENTRY_MS - 1);
  await raisePanicAlarm('token');
  for (const once of [send, vibrate, openRoute]) expect(once).toHaveBeenCalledTimes(1);

  jest.advanceTimersByTime(1);
  send.mockResolvedValueOnce(alarm);
  await raisePanicAlarm('token');
  expect(send).toHaveBeenCalledTimes(2);
});

test('without a session nothing happens, and the next hold counts', async () => {
  await raisePanicAlarm(null);
  expect(vibrate).not.toHaveBeenCalled();
  send.mockResolvedValueOnce(alarm);
  await raisePanicAlarm('token');
  expect(send).toHaveBeenCalledTimes(1);
});

test.each([
  ['fails', () => Promise.reject(new Error())],
  ['gives no alarm', () => Promise.resolve(null)],
])('a raise that %s leads to the status and says that it has failed', async (_, result) => {
  send.mockImplementationOnce(result);
  await raisePanicAlarm('token');
  expect(openRoute).toHaveBeenCalledWith('AlarmTruth', { raiseFailed: true });
});

test('a raise that finds the session ended leads to the emergency number', async () => {
  send.mockRejectedValueOnce(new ApiError(401, '', undefined, 'SESSION_INVALID'));
  await raisePanicAlarm('token');
  expect(openEmergencyCard).toHaveBeenCalled();
  expect(openRoute).not.toHaveBeenCalled();
});

test('whoever asks for the same alarm again waits for the one that is out', async () => {
  send.mockResolvedValue(alarm);
  const outcomes = [raise('token', 'c1'), raise('token', 'c1'), raise('token')];
  expect(await Promise.all(outcomes)).toEqual(outcomes.map(() => ({ alarmId: 'a1' })));
  // An alarm tied to a check-in says where she is; one without it cannot stand in for that.
  expect(send.mock.calls).toEqual([
    ['token', 'c1'],
    ['token', undefined],
  ]);
});
