jest.mock('#/api/client', () => ({ isSessionOver: () => false }));

import { leaveSession } from '#/api/signOut';
import type { CheckinSession } from './client';
import { lastCheckin } from './lastCheckin';

test('the time that is left goes on passing without an answer, and a sign-out forgets the check-in', async () => {
  jest.useFakeTimers();
  lastCheckin.note('token', {
    id: 'c',
    state: 'running',
    client_label: '',
    address: '9 Mill Lane',
    started_at: '2027-03-01T12:00:00.000Z',
    due_at: '2027-03-01T13:00:00.000Z',
    now: '2027-03-01T12:00:00.000Z',
  } satisfies CheckinSession);
  jest.setSystemTime(Date.now() + 20 * 60_000);
  expect(lastCheckin.get()).toMatchObject({ due_at: '2027-03-01T13:00:00.000Z', now: '2027-03-01T12:20:00.000Z' });
  await leaveSession();
  expect([lastCheckin.get(), lastCheckin.address()]).toEqual([null, null]);
  jest.useRealTimers();
});
