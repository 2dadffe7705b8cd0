import { apiRequest } from '#/api/client';
import { unreadable } from '#/api/http';
import type { Change } from '#/api/outcome';
import type { SentId } from '#/api/records';
import { type Alarm, alarmOf } from '../alarm/client';
import { readMember, readRecord } from '../records';
import { lastCheckin } from './lastCheckin';

/** The user's undertaking to say that she is safe before a due time. */
export interface CheckinSession {
  id: SentId;
  state: 'running' | 'expired';
  client_label: string;
  address: string | null;
  started_at: string;
  due_at: string;
  /** The back end's clock when it sent this record. */
  now: string;
}

/** Another user's open alarm that was sent to this one. */
export interface IncomingAlarm {
  id: string;
  ownerName: string | null;
  raisedAt: string | null;
  serverNow: string | null;
}

interface CheckinStart {
  client_label: string;
  address: string;
  minutes: number;
}

/** One that cannot be read fails: it does not say that there is none. */
function checkinOf(value: unknown): CheckinSession {
  const checkin = readRecord<CheckinSession & { id: string }>(value, [
    'client_label',
    'address',
    'started_at',
    'due_at',
    'now',
  ]);
  const isReadable = checkin && !Number.isNaN(Date.parse(checkin.due_at) + Date.parse(checkin.now));
  if (!isReadable) throw unreadable();
  return { ...checkin, id: (value as CheckinSession).id };
}

/** Starts or extends a check-in, which the back end answers with. */
async function change(token: string, path: string, body: object): Promise<CheckinSession> {
  const checkin = checkinOf(await apiRequest(path, { method: 'POST', token, body, isHeldFor: true }));
  lastCheckin.changed(token, checkin, checkin.id);
  return checkin;
}

const pathOf = (id: SentId, action: string) => `/checkin/sessions/${encodeURIComponent(id)}${action}`;

export async function getCurrentCheckin(token: string): Promise<CheckinSession | null> {
  const session = await readMember(token, '/checkin/sessions/current', 'session');
  return lastCheckin.read(token, session === null ? null : checkinOf(session));
}

/** Starts a check-in. One that runs already, whether started elsewhere or by this very call, is as good. */
export const startCheckin = (token: string, body: CheckinStart): Change<CheckinSession> => ({
  send: () => change(token, '/checkin/sessions', body),
  async find() {
    const current = await getCurrentCheckin(token);
    return current?.state === 'running' && current;
  },
});

/** Adds minutes to the check-in `before`, and answers it with its new end. */
export const extendCheckin = (token: string, before: CheckinSession, minutes: number): Change<CheckinSession> => ({
  send: () => change(token, pathOf(before.id, '/extend'), { minutes }),
  async find() {
    const now = await getCurrentCheckin(token);
    return now?.id === before.id && Date.parse(now.due_at) > Date.parse(before.due_at) && now;
  },
});

/** It also ends the alarm of a check-in that has run out. `until` calls it off, as with that alarm's own end. */
export const markCheckinSafe = (token: string, id: SentId, until?: AbortSignal): Change => ({
  async send() {
    await apiRequest(pathOf(id, '/safe'), { method: 'POST', token, idempotent: true, isHeldFor: true, until });
    lastCheckin.changed(token, null, id);
  },
  find: async () => (await getCurrentCheckin(token))?.id !== id,
});

export const incomingOf = (alarm: Alarm): IncomingAlarm => ({
  id: alarm.id,
  ownerName: alarm.owner_name ?? null,
  raisedAt: alarm.raised_at ?? null,
  serverNow: alarm.now ?? null,
});

export async function getIncomingAlarm(token: string): Promise<IncomingAlarm | null> {
  const alarm = alarmOf({ alarm: await readMember(token, '/alarms/incoming', 'alarm') });
  return alarm && incomingOf(alarm);
}
