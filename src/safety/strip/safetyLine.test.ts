const mockAnswers: Record<string, unknown> = {};
jest.mock('#/api/client', () => ({
  isSessionOver: () => false,
  apiRequest: jest.fn(async (path: string) => {
    const answer = await mockAnswers[path];
    if (answer instanceof Error) throw answer;
    return answer;
  }),
}));

import { apiRequest } from '#/api/client';
import { leaveSession } from '#/api/sessionLeft';
import { translate } from '#/i18n';
import type { Alarm } from '../alarm/client';
import { noteSeen } from '../alarm/colleaguesInDanger';
import { ownAlarm } from '../alarm/ownAlarm';
import type { CheckinSession } from '../checkin/client';
import { lineOf, progressOf } from './rules';
import { safetyLine } from './safetyLine';

const own: Alarm = { id: 'own', state: 'active', recipients: [] };
const ploy = { member_id: 'ploy', delivered_at: '2027-03-01T12:00:20Z' };
const noor: Alarm = {
  id: 'noor',
  state: 'active',
  owner_name: 'Noor',
  raised_at: '2027-03-01T12:00:00Z',
  now: '2027-03-01T12:00:10Z',
  recipients: [],
};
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
const lost = new Error();
const never = new Promise(() => {});

type Answer<Value> = Value | null | Error | Promise<unknown>;
const member = (name: string, answer: Answer<object>) =>
  answer instanceof Error || answer instanceof Promise ? answer : { [name]: answer };

/** Asks the back end, which answers so. */
async function look(alarm: Answer<Alarm>, colleague: Answer<Alarm>, checkin: Answer<CheckinSession>) {
  mockAnswers['/alarms/current'] = member('alarm', alarm);
  mockAnswers['/alarms/incoming'] = member('alarm', colleague);
  mockAnswers['/checkin/sessions/current'] = member('session', checkin);
  void safetyLine.refresh('token');
  await jest.advanceTimersByTimeAsync(0);
}
const line = () => lineOf(safetyLine.get(), (key, params) => translate('en', key, params));

beforeEach(async () => {
  jest.useFakeTimers();
  mockAnswers['/circle'] = { members };
  await leaveSession();
});
afterEach(() => jest.useRealTimers());

test.each<[string, Answer<Alarm>, Answer<Alarm>, Answer<CheckinSession>]>([
  ['Your alarm is active.', own, noor, session],
  ['Your alarm reached no one.', { ...own, reachable_at_raise: 0 }, null, null],
  ['Your alarm is active.', { ...own, reachable_at_raise: 0, recipients: [ploy] }, null, null],
  ['Your alarm ended. No one answered.', { ...own, state: 'timed_out', reachable_at_raise: 0 }, noor, null],
  ['Noor needs help · just now', { ...own, state: 'stood_down' }, noor, session],
  ['Noor needs help · 1 hr ago', lost, { ...noor, now: '2027-03-01T12:59:30Z' }, lost],
  ['Someone needs help · just now', null, { ...noor, owner_name: ' ', raised_at: null }, null],
  ['45 min · Noor', null, null, session],
  ['Check in on me', null, null, { ...session, state: 'expired' }],
  ['Could not check your status', lost, lost, lost],
  ['Check in on me', lost, lost, null],
  // On a dead line each answer counts as soon as it is there.
  ['Noor needs help · just now', never, noor, never],
  ['45 min · Noor', never, never, session],
])('%s', async (text, alarm, colleague, checkin) => {
  await look(alarm, colleague, checkin);
  expect(line()).toBe(text);
});

test.each<[string, () => unknown]>([
  ['Your alarm is active.', () => ownAlarm.apply({ t: 'confirmed', alarm: own })],
  ['Noor needs help · just now', () => noteSeen('noor', noor)],
])(
  'known before any answer, and through a failed look, until the back end says that it is over: %s',
  async (text, learn) => {
    learn();
    expect(line()).toBe(text);
    await look(lost, lost, lost);
    expect(line()).toBe(text);
    // Its reads may be behind for so long.
    await jest.advanceTimersByTimeAsync(31_000);
    await look(null, null, null);
    expect(line()).toBe('Check in on me');
  },
);

test('a raise that has failed is named until an alarm is out, but after a colleague in danger', async () => {
  ownAlarm.apply({ t: 'raiseBegins', at: Date.now() });
  expect(line()).toBe('Check in on me');
  ownAlarm.apply({ t: 'raiseEnds' });
  await look({ ...noor, id: 'earlier', state: 'timed_out' }, null, session);
  expect(line()).toBe('Your alarm reached no one.');
  await look(null, noor, session);
  expect(line()).toBe('Noor needs help · just now');
  ownAlarm.apply({ t: 'confirmed', alarm: own });
  expect(line()).toBe('Your alarm is active.');
});

test('a running check-in stays through failed looks, and its time goes on', async () => {
  await look(null, null, session);
  for (const text of ['35 min · Noor', '25 min · Noor']) {
    await jest.advanceTimersByTimeAsync(600_000);
    await look(lost, lost, lost);
    expect(line()).toBe(text);
  }
  await look(null, null, null);
  await look(lost, lost, lost);
  expect(line()).toBe('Could not check your status');
});

test('a check-in whose time is over on a dead line is not named as running: its alarm may be out', async () => {
  await look(null, null, session);
  await jest.advanceTimersByTimeAsync(45 * 60_000);
  await look(lost, lost, lost);
  expect(line()).toBe('Could not check your status');
});

test('no look begins while one is out', async () => {
  jest.mocked(apiRequest).mockClear();
  for (let times = 0; times < 3; times += 1) await look(never, null, null);
  expect(apiRequest).toHaveBeenCalledTimes(3);
});

test('a check-in without a circle to read, past its end or of no length still shows', async () => {
  mockAnswers['/circle'] = lost;
  await look(null, null, session);
  expect(line()).toBe('45 min');
  expect(progressOf({ ...session, now: '2027-03-01T13:10:00Z' })).toEqual({ minutesLeft: 0, elapsed: 1 });
  expect(progressOf({ ...session, due_at: session.started_at })).toEqual({ minutesLeft: 0, elapsed: 1 });
});
