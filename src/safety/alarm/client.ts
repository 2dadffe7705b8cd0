import { apiRequest } from '#/api/client';
import { readRecord } from '../records';

export type AlarmAnswer = 'calling' | 'going' | 'safe';

/** One circle member's line in an alarm. */
export interface AlarmRecipient {
  member_id: string;
  member_name?: string | null;
  response?: AlarmAnswer | null;
  checked_safe_at?: string | null;
  seen_at?: string | null;
  delivered_at?: string | null;
  /** False: the member has no phone that an alarm reaches. */
  reachable?: boolean;
}

/** An alarm as the back end reports it. It is live in every state but "stood_down" and "timed_out". */
export interface Alarm {
  id: string;
  state: string;
  owner_name?: string | null;
  address?: string | null;
  client_label?: string | null;
  call_number?: string | null;
  reachable_at_raise?: number | null;
  raised_at?: string | null;
  now?: string | null;
  recipients: AlarmRecipient[];
}

const TEXTS: (keyof Alarm)[] = ['state', 'owner_name', 'address', 'client_label', 'call_number', 'raised_at', 'now'];

/** The alarm of an answer. One that cannot be read fails: it does not say that there is none. */
export function alarmOf(answer: { alarm?: unknown } | null): Alarm | null {
  if (answer?.alarm === null) return null;
  const alarm = readRecord<Alarm>(answer?.alarm, TEXTS);
  if (!alarm) throw new Error('The answer holds no alarm');
  const recipients: unknown[] = Array.isArray(alarm.recipients) ? alarm.recipients : [];
  return { ...alarm, recipients: recipients.flatMap((entry) => recipientOf(entry as AlarmRecipient | null) ?? []) };
}

const recipientOf = (entry: AlarmRecipient | null): AlarmRecipient | null =>
  entry?.member_id ? { ...entry, member_name: typeof entry.member_name === 'string' ? entry.member_name : null } : null;

const pathOf = (id: string, action = '') => `/alarms/${encodeURIComponent(id)}${action}`;

export const raiseAlarm = async (token: string, checkinId?: string) =>
  alarmOf(
    await apiRequest('/alarms', { method: 'POST', token, body: { session_id: checkinId ?? null }, isHeldFor: true }),
  );

export const getAlarm = async (token: string, id: string) => alarmOf(await apiRequest(pathOf(id), { token }));

/** The user's own alarm, or null. */
export const getCurrentAlarm = async (token: string) => alarmOf(await apiRequest('/alarms/current', { token }));

export const ackAlarm = (token: string, id: string) =>
  apiRequest(pathOf(id, '/ack'), { method: 'POST', token, idempotent: true });

export const seenAlarm = (token: string, id: string) =>
  apiRequest(pathOf(id, '/seen'), { method: 'POST', token, idempotent: true });

export const respondAlarm = (token: string, id: string, response: AlarmAnswer) =>
  apiRequest(pathOf(id, '/respond'), { method: 'POST', token, body: { response }, isHeldFor: true });

export const standDownAlarm = (token: string, id: string) =>
  apiRequest(pathOf(id, '/stand-down'), { method: 'POST', token, idempotent: true, isHeldFor: true });
