// Checks that a check-in's end reaches the native notification by the phone's clock, with that
// clock running a quarter of an hour slow.
jest.mock('#/platform/native/panicNotification', () => ({ panicNotification: { showSession: jest.fn() } }));

import { panicNotification } from '#/platform/native/panicNotification';
import { noteAnswerDate } from './backEndClock';
import { showSessionNotification } from './checkinNotification';

test('a phone whose clock is wrong is given the end by that clock', () => {
  const phoneNow = Date.parse('2027-03-01T11:45:00Z');
  jest.spyOn(Date, 'now').mockReturnValue(phoneNow);
  noteAnswerDate('Mon, 01 Mar 2027 12:00:00 GMT', phoneNow, phoneNow);
  showSessionNotification({ id: 'c1', due_at: '2027-03-01T12:30:00Z', address: null }, 'token');
  const [[, dueAt] = []] = jest.mocked(panicNotification.showSession as jest.Mock).mock.calls;
  // The back end is 15 minutes ahead, so 12:30 there is 12:15 here, 30 minutes after 11:45.
  expect(dueAt - phoneNow).toBe(30 * 60_000);
});
