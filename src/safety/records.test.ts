jest.mock('#/api/client', () => ({ apiRequest: jest.fn(), isSessionOver: () => false }));

import { apiRequest } from '#/api/client';
import { settle } from '#/api/outcome';
import { getAlarm, isAlarmOver, respondAlarm } from './alarm/client';
import { endCheckin, getCurrentCheckin } from './checkin/client';
import { getAskedYou, getCircle } from './circle/client';

const answer = (body: object) => jest.mocked(apiRequest).mockResolvedValue(body);

test('ids that the back end sends as numbers are kept as text', async () => {
  answer({ members: [{ id: 4, state: 'accepted' }] });
  expect(await getCircle('token')).toEqual([{ id: '4', state: 'accepted' }]);
  answer({ asked: [{ id: 5, owner_id: 12, state: 'pending' }] });
  expect(await getAskedYou('token')).toEqual([{ id: '5', owner_id: '12', state: 'pending' }]);
  answer({ session: { id: 6, state: 'running', due_at: '2027-01-01T12:00:00Z', now: '2027-01-01T11:00:00Z' } });
  expect(await getCurrentCheckin('token')).toMatchObject({ id: '6' });
  answer({ alarm: { id: 8, state: 'active', recipients: [{ member_id: 12 }, { member_id: null }] } });
  expect(await getAlarm('token', '8')).toMatchObject({ id: '8', recipients: [{ member_id: '12' }] });
});

test('an empty record means that no check-in runs only where the back end is there', async () => {
  answer({});
  await expect(getCurrentCheckin('token')).rejects.toThrow('Could not reach the server');
  expect(await settle(endCheckin('token', '6'))).toMatchObject({ end: 'unknown' });
  jest.mocked(apiRequest).mockImplementation(async (path) => (path === '/circle/status' ? { drill_done: false } : {}));
  expect(await getCurrentCheckin('token')).toBeNull();
});

test.each([
  ['an alarm that names its members otherwise tells nothing of the answer', 'going', { member_id: 'other-9' }, 'done'],
  ['the line is there, and the answer is not in it', 'going', { member_id: 'u-noor' }, 'unknown'],
  ['a mark alone tells of "safe"', 'safe', { member_id: 'u-noor', checked_safe_at: '2027-01-01T11:00:00Z' }, 'done'],
] as const)('an answer to an alarm: %s', async (_, response, recipient, end) => {
  answer({ alarm: { id: 'a', state: 'active', recipients: [recipient] } });
  expect(await settle(respondAlarm('token', 'a', 'u-noor', response))).toMatchObject({ end });
});

test('a colleague’s alarm that nobody has answered goes on waiting for her', async () => {
  answer({ alarm: { id: 'a', state: 'timed_out' } });
  expect(await isAlarmOver('token', 'a')).toBe(false);
  answer({ alarm: { id: 'a', state: 'stood_down' } });
  expect(await isAlarmOver('token', 'a')).toBe(true);
});
