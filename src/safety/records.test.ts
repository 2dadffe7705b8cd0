jest.mock('#/api/client', () => ({ apiRequest: jest.fn(), isSessionOver: () => false }));

import { apiRequest } from '#/api/client';
import { getAlarm, isAlarmOver } from './alarm/client';
import { getCurrentCheckin } from './checkin/client';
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

test('an answer that leaves the check-in out tells of none, one without a record fails', async () => {
  answer({});
  expect(await getCurrentCheckin('token')).toBeNull();
  jest.mocked(apiRequest).mockResolvedValue(null);
  await expect(getCurrentCheckin('token')).rejects.toThrow('went wrong');
});

test('a colleague’s alarm that nobody has answered goes on waiting for her', async () => {
  answer({ alarm: { id: 'a', state: 'timed_out' } });
  expect(await isAlarmOver('token', 'a')).toBe(false);
  answer({ alarm: { id: 'a', state: 'stood_down' } });
  expect(await isAlarmOver('token', 'a')).toBe(true);
});
