import { apiRequest } from '#/api/client';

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

interface AlarmBody {
  alarm: Alarm | null;
}

const pathOf = (id: string, action = '') => `/alarms/${encodeURIComponent(id)}${action}`;

export const raiseAlarm = async (token: string, checkinId?: string) =>
  (await apiRequest<AlarmBody>('/alarms', { method: 'POST', token, body: { session_id: checkinId ?? null } })).alarm;

export const getAlarm = async (token: string, id: string) => (await apiRequest<AlarmBody>(pathOf(id), { token })).alarm;

/** The user's own alarm, or null. */
export const getCurrentAlarm = async (token: string) =>
  (await apiRequest<AlarmBody>('/alarms/current', { token })).alarm;

export const ackAlarm = (token: string, id: string) =>
  apiRequest(pathOf(id, '/ack'), { method: 'POST', token, idempotent: true });

export const seenAlarm = (token: string, id: string) =>
  apiRequest(pathOf(id, '/seen'), { method: 'POST', token, idempotent: true });

export const respondAlarm = (token: string, id: string, response: AlarmAnswer) =>
  apiRequest(pathOf(id, '/respond'), { method: 'POST', token, body: { response } });

export const standDownAlarm = (token: string, id: string) =>
  apiRequest(pathOf(id, '/stand-down'), { method: 'POST', token, idempotent: true });
