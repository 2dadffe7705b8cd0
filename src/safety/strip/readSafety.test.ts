jest.mock('../alarm/client');
jest.mock('../checkin/client');
jest.mock('../circle/client');

import { translate } from '#/i18n';
import { type Alarm, getCurrentAlarm } from '../alarm/client';
import { type CheckinSession, getCurrentCheckin, getIncomingAlarm, type IncomingAlarm } from '../checkin/client';
import { getCircle } from '../circle/client';
import { progressOf, readSafety, type SafetyCardState } from './readSafety';
import { lineOf } from './rules';

const own = (fields: Partial<Alarm>): Alarm => ({ id: 'own', state: 'active', recipients: [], ...fields });
const incoming = (fields: Partial<IncomingAlarm> = {}): IncomingAlarm => ({
  id: 'in',
  ownerName: 'Noor',
  raisedAt: '2027-03-01T12:00:00Z',
  serverNow: '2027-03-01T12:00:10Z',
  ...fields,
});
const session: CheckinSession = {
  id: 'c',
  state: 'running',
  client_label: '',
  address: null,
  started_at: '2027-03-01T12:00:00Z',
  due_at: '2027-03-01T13:00:00Z',
  now: '2027-03-01T12:15:00Z',
};
const members = [
  { id: '1', state: 'accepted', member_name: ' Noor Example ', reachable: true },
  { id: '2', state: 'invited', member_name: 'Theo' },
  { id: '3', state: 'accepted', member_name: ' ', reachable: true },
  { id: '4', state: 'accepted', member_name: 'Imani', reachable: false },
];

type Answer<Value> = Value | null | Error;
const answerWith = <Value>(mock: jest.Mock, answer: Answer<Value>) =>
  answer instanceof Error ? mock.mockRejectedValue(answer) : mock.mockResolvedValue(answer);

const lost = new Error();
const idle: SafetyCardState = { kind: 'idle' };
const ownShown: SafetyCardState = { kind: 'ownAlarm', alarmId: 'own', alarmState: 'open', reachedNobody: false };
const colleagueShown: SafetyCardState = { kind: 'alarm', alarmId: 'in', ownerName: 'Noor', raisedAt: Date.now() };

test.each<[string, SafetyCardState, Answer<Alarm>, Answer<IncomingAlarm>, Answer<CheckinSession>]>([
  ['Your alarm is active.', idle, own({}), incoming(), session],
  ['Your alarm reached no one.', idle, own({ reachable_at_raise: 0 }), null, null],
  ['Your alarm ended. No one answered.', idle, own({ state: 'timed_out', reachable_at_raise: 0 }), null, null],
  ['Noor needs help · just now', idle, own({ state: 'stood_down' }), incoming(), session],
  ['Noor needs help · 1 hr ago', idle, lost, incoming({ serverNow: '2027-03-01T12:59:30Z' }), lost],
  ['Someone needs help · just now', idle, null, incoming({ ownerName: ' ', raisedAt: null }), null],
  ['45 min · Noor', idle, null, null, session],
  ['Check in on me', ownShown, null, null, { ...session, state: 'expired' }],
  ['Could not check your status', idle, lost, lost, lost],
  ['Check in on me', idle, lost, lost, null],
  // A failed look-up does not end an alarm.
  ['Your alarm is active.', ownShown, lost, incoming(), session],
  ['Noor needs help · just now', colleagueShown, null, lost, session],
  ['Noor needs help · just now', colleagueShown, lost, lost, lost],
  ['Noor needs help · 20 min ago', { ...colleagueShown, raisedAt: Date.now() - 20 * 60_000 }, lost, lost, lost],
])('%s', async (line, shown, ownAlarm, colleaguesAlarm, checkin) => {
  answerWith(jest.mocked(getCurrentAlarm), ownAlarm);
  answerWith(jest.mocked(getIncomingAlarm), colleaguesAlarm);
  answerWith(jest.mocked(getCurrentCheckin), checkin);
  jest.mocked(getCircle).mockResolvedValue(members);
  expect(lineOf(await readSafety('token', shown), (key, params) => translate('en', key, params))).toBe(line);
});

test('a check-in without a circle to read, past its end or of no length still shows', async () => {
  answerWith(jest.mocked(getCurrentAlarm), null);
  answerWith(jest.mocked(getIncomingAlarm), null);
  answerWith(jest.mocked(getCurrentCheckin), session);
  answerWith(jest.mocked(getCircle), lost);
  expect(await readSafety('token', idle)).toEqual({ kind: 'running', session, names: [] });
  expect(progressOf({ ...session, now: '2027-03-01T13:10:00Z' })).toEqual({ minutesLeft: 0, elapsed: 1 });
  expect(progressOf({ ...session, due_at: session.started_at })).toEqual({ minutesLeft: 0, elapsed: 1 });
});

test.each<[string, unknown, unknown]>([
  ['Noor needs help · just now', incoming(), session],
  ['45 min', null, session],
])('after three seconds on a slow line: %s', async (line, alarm, checkin) => {
  jest.useFakeTimers();
  const never = new Promise<never>(() => {});
  const answer = (value: unknown) => (value === null ? never : Promise.resolve(value));
  jest.mocked(getCurrentAlarm).mockReturnValue(never);
  jest.mocked(getIncomingAlarm).mockReturnValue(answer(alarm) as never);
  jest.mocked(getCurrentCheckin).mockReturnValue(answer(checkin) as never);
  jest.mocked(getCircle).mockReturnValue(never);
  const showEarly = jest.fn();
  void readSafety('token', { kind: 'unknown' }, showEarly);
  await jest.advanceTimersByTimeAsync(2999);
  expect(showEarly).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(1);
  expect(lineOf(showEarly.mock.calls[0][0], (key, params) => translate('en', key, params))).toBe(line);
  jest.useRealTimers();
});
