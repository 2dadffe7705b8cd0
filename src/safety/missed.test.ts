jest.mock('./checkin/client');
jest.mock('#/api/client', () => ({ ...jest.requireActual('#/api/client'), isSessionOver: () => false }));

import { noteSeen } from './alarm/colleaguesInDanger';
import { type CheckinSession, getCurrentCheckin, getIncomingAlarm } from './checkin/client';
import { findMissed } from './missed';

const checkin = (due_at: string, now: string, fields: Partial<CheckinSession> = {}) =>
  jest.mocked(getCurrentCheckin).mockResolvedValue({
    id: 'c',
    state: 'running',
    client_label: '',
    address: null,
    started_at: '2027-03-01T12:00:00Z',
    due_at: `2027-03-01T${due_at}:00Z`,
    now: `2027-03-01T${now}:00Z`,
    ...fields,
  });
const found = async () => (await findMissed('token')).map(({ route }) => route);

beforeEach(() => {
  jest.mocked(getIncomingAlarm).mockResolvedValue(null);
  jest.mocked(getCurrentCheckin).mockResolvedValue(null);
});

test("a colleague's alarm is missed until its page has been seen, whatever else fails", async () => {
  jest.mocked(getIncomingAlarm).mockResolvedValue({ id: 'a', ownerName: 'Noor', raisedAt: null, serverNow: null });
  jest.mocked(getCurrentCheckin).mockRejectedValue(new Error());
  const page = { route: 'AlarmAlert', params: { alarmId: 'a', ownerName: 'Noor' } };
  expect(await findMissed('token')).toEqual([page]);
  expect(await findMissed('token')).toEqual([page]);
  noteSeen('a', { id: 'a', state: 'active', recipients: [] });
  expect(await findMissed('token')).toEqual([]);
});

test('a nudge is missed once for each end of a check-in', async () => {
  checkin('13:00', '12:52');
  expect(await found()).toEqual([]);
  checkin('13:00', '12:55');
  expect([await found(), await found()]).toEqual([['Nudge'], []]);
  // She has added time.
  checkin('13:30', '12:56');
  expect(await found()).toEqual([]);
  checkin('13:30', '13:25');
  expect(await found()).toEqual(['Nudge']);
  // It has only begun, or is over.
  checkin('12:08', '12:01');
  expect(await found()).toEqual([]);
  checkin('12:08', '12:09', { state: 'expired' });
  expect(await found()).toEqual([]);
});
