import { apiRequest } from '#/api/client';
import type { Alarm } from '../alarm/client';

/** The user's undertaking to say that she is safe before a due time. */
export interface CheckinSession {
  id: string;
  state: 'running' | 'expired';
  client_label: string;
  address: string | null;
  started_at: string;
  due_at: string;
  /** The back end's clock when it sent this record. */
  now: string;
}

/** Somebody else's open alarm that reaches this user. */
export interface IncomingAlarm {
  id: string;
  ownerName: string | null;
  raisedAt: string | null;
  serverNow: string | null;
}

export interface CheckinStart {
  client_label: string;
  address: string;
  minutes: number;
}

const pathOf = (id: string, action: string) => `/checkin/sessions/${encodeURIComponent(id)}${action}`;

export const startCheckin = (token: string, body: CheckinStart) =>
  apiRequest<CheckinSession>('/checkin/sessions', { method: 'POST', token, body });

export const getCurrentCheckin = async (token: string): Promise<CheckinSession | null> =>
  (await apiRequest<{ session?: CheckinSession | null }>('/checkin/sessions/current', { token })).session ?? null;

export const extendCheckin = (token: string, id: string, minutes: number) =>
  apiRequest<CheckinSession>(pathOf(id, '/extend'), { method: 'POST', token, body: { minutes } });

export const markCheckinSafe = (token: string, id: string) =>
  apiRequest(pathOf(id, '/safe'), { method: 'POST', token, idempotent: true });

export async function getIncomingAlarm(token: string): Promise<IncomingAlarm | null> {
  const { alarm } = await apiRequest<{ alarm?: Alarm | null }>('/alarms/incoming', { token });
  if (!alarm) return null;
  return {
    id: alarm.id,
    ownerName: alarm.owner_name ?? null,
    raisedAt: alarm.raised_at ?? null,
    serverNow: alarm.now ?? null,
  };
}
