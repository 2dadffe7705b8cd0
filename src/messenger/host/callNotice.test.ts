/*
 * Takes a call notice through changes in the order of layers, with fake timers and a mocked native
 * module, and checks when a notification is up.
 */
import { order } from '#/navigation';
import { incomingCall } from '#/platform/native/incomingCall';
import { createCallNotice } from './callNotice';

jest.mock('#/platform/appState', () => ({ isAppActive: () => true, onAppActive: () => () => {} }));
jest.mock('#/platform/native/incomingCall', () => ({
  incomingCall: { showIncomingCall: jest.fn(), endCall: jest.fn() },
}));

/**
 * Notifications shown less those ended: 1 means one is up, 0 that none was shown or each was taken
 * away again.
 */
const rings = () => {
  const { showIncomingCall, endCall } = incomingCall as unknown as Record<string, jest.Mock>;
  return (showIncomingCall?.mock.calls.length ?? 0) - (endCall?.mock.calls.length ?? 0);
};

test('a ringing call has a notification only while its page is not in sight, also during an alarm', () => {
  jest.useFakeTimers();
  const notice = createCallNotice();
  const stop = notice.listen();
  order.tell({ gate: false, ownAlarm: true });
  notice.ring('c1');
  // Still within the 1000 ms that the page has to open. It then comes into sight, so the 5000 ms
  // after it must bring no ring.
  jest.advanceTimersByTime(500);
  order.tell({ messenger: 'ringing' });
  jest.advanceTimersByTime(5000);
  expect(rings()).toBe(0);

  // The lock comes over the call.
  order.tell({ gate: true });
  expect(rings()).toBe(1);
  order.tell({ gate: false });
  expect(rings()).toBe(0);

  order.tell({ gate: true });
  notice.end();
  expect(rings()).toBe(0);
  stop();
  jest.useRealTimers();
});
