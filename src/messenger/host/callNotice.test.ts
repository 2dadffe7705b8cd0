import { front, silence } from '#/navigation';
import { incomingCall } from '#/platform/native/incomingCall';
import { createCallNotice } from './callNotice';

jest.mock('#/platform/appState', () => ({ isAppActive: () => true, onAppActive: () => () => {} }));
jest.mock('#/platform/native/incomingCall', () => ({
  incomingCall: { showIncomingCall: jest.fn(), endCall: jest.fn() },
}));

const rings = () => {
  const { showIncomingCall, endCall } = incomingCall as unknown as Record<string, jest.Mock>;
  return (showIncomingCall?.mock.calls.length ?? 0) - (endCall?.mock.calls.length ?? 0);
};

test('a ringing call has a notification only while its page is not in sight, and none during an alarm', () => {
  jest.useFakeTimers();
  const notice = createCallNotice();
  const stop = notice.listen();
  notice.ring('c1');
  jest.advanceTimersByTime(500);
  front.tell({ messenger: 'call' });
  jest.advanceTimersByTime(5000);
  expect(rings()).toBe(0);

  // The lock comes over the call.
  front.tell({ gate: 'lock' });
  expect(rings()).toBe(1);
  silence.followOwnAlarm(Number.POSITIVE_INFINITY);
  expect(rings()).toBe(0);
  silence.followOwnAlarm(0);
  expect(rings()).toBe(1);
  front.tell({ gate: null });
  expect(rings()).toBe(0);

  front.tell({ gate: 'lock' });
  notice.end();
  expect(rings()).toBe(0);
  stop();
  jest.useRealTimers();
});
