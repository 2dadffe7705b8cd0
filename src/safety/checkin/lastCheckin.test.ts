jest.mock('#/api/client', () => ({ isSessionOver: () => false, apiRequest: jest.fn() }));

import { apiRequest } from '#/api/client';
import { leaveSession } from '#/api/sessionLeft';
import { type CheckinSession, extendCheckin } from './client';
import { lastCheckin } from './lastCheckin';

const checkin: CheckinSession = {
  id: 'c',
  state: 'running',
  client_label: '',
  address: '9 Mill Lane',
  started_at: '2027-03-01T12:00:00.000Z',
  due_at: '2027-03-01T13:00:00.000Z',
  now: '2027-03-01T12:00:00.000Z',
};

test('added time is remembered: the next nudge must not find the check-in that had run out', async () => {
  const expired = { ...checkin, state: 'expired' } as const;
  lastCheckin.read('token', expired);
  jest.mocked(apiRequest).mockResolvedValue(checkin);
  await extendCheckin('token', expired, 15).send();
  expect(lastCheckin.get()).toMatchObject({ state: 'running' });
});

test('reads that are behind the last change do not count, for half a minute', async () => {
  jest.useFakeTimers();
  const longer = { ...checkin, due_at: '2027-03-01T13:15:00.000Z' };
  for (const [before, answer] of [
    [null, checkin],
    [checkin, longer],
    [longer, null],
  ]) {
    lastCheckin.changed('token', answer as CheckinSession | null, 'c');
    expect(lastCheckin.read('token', before as CheckinSession | null)).toEqual(answer);
  }
  // Another one has been begun elsewhere.
  expect(lastCheckin.read('token', { ...checkin, id: 'd' })).toMatchObject({ id: 'd' });
  lastCheckin.changed('token', checkin, 'c');
  jest.setSystemTime(Date.now() + 31_000);
  expect(lastCheckin.read('token', null)).toBeNull();
  jest.useRealTimers();
});

test('the time that is left goes on passing without an answer, and a sign-out forgets the check-in', async () => {
  jest.useFakeTimers();
  lastCheckin.read('token', checkin);
  jest.setSystemTime(Date.now() + 20 * 60_000);
  expect(lastCheckin.get()).toMatchObject({ due_at: '2027-03-01T13:00:00.000Z', now: '2027-03-01T12:20:00.000Z' });
  await leaveSession();
  expect([lastCheckin.get(), lastCheckin.address()]).toEqual([null, null]);
  jest.useRealTimers();
});
