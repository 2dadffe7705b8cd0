jest.mock('#/api/client', () => ({ apiRequest: jest.fn(), isSessionOver: () => false }));

import { apiRequest } from '#/api/client';
import { ApiError } from '#/api/http';
import { settle } from '#/api/outcome';
import { getAlarm, getCurrentAlarm, raiseAlarm, standDownAlarm } from './alarm/client';
import { getCurrentCheckin } from './checkin/client';
import { getAskedYou, getCircle, inviteByMemberId } from './circle/client';

const answer = (body: object) => jest.mocked(apiRequest).mockResolvedValue(body);

test('ids that the back end sends as numbers are text in the app, and go back as they came', async () => {
  answer({ members: [{ id: 4, state: 'accepted' }] });
  expect(await getCircle('token')).toEqual([{ id: '4', state: 'accepted' }]);
  answer({ alarm: { id: 8, state: 'active', recipients: [{ member_id: 12 }, { member_id: null }] } });
  expect(await getAlarm('token', '8')).toMatchObject({ id: '8', recipients: [{ member_id: '12' }] });

  answer({ asked: [{ id: 5, owner_id: 12, state: 'accepted' }] });
  const [asked] = await getAskedYou('token');
  await inviteByMemberId('token', asked?.owner_id ?? '').send();
  expect(apiRequest).toHaveBeenLastCalledWith(expect.anything(), expect.objectContaining({ body: { memberId: 12 } }));
  answer({ session: { id: 6, state: 'running', due_at: '2027-01-01T12:00:00Z', now: '2027-01-01T11:00:00Z' } });
  const checkin = await getCurrentCheckin('token');
  answer({ alarm: { id: 8, state: 'active' } });
  await raiseAlarm('token', checkin?.id).send();
  expect(apiRequest).toHaveBeenLastCalledWith('/alarms', expect.objectContaining({ body: { session_id: 6 } }));
});

test.each([
  ['check-in', getCurrentCheckin],
  ['alarm', getCurrentAlarm],
])('an answer that leaves the %s out tells of none, one without a record fails', async (_, read) => {
  answer({});
  expect(await read('token')).toBeNull();
  jest.mocked(apiRequest).mockResolvedValue(null);
  await expect(read('token')).rejects.toThrow('went wrong');
});

test('an alarm that the back end does not find yet is not taken for ended', async () => {
  const failures = [503, 404].map((status) => new ApiError(status, '', undefined, undefined, true));
  for (const failure of failures) jest.mocked(apiRequest).mockRejectedValueOnce(failure);
  expect(await settle(standDownAlarm('token', 'a'))).toMatchObject({ end: 'unknown' });
});
