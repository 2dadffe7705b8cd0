import { apiRequest } from '#/api/client';
import { ApiError, isRefusal, messages, unreadable, withTimeLimit } from '#/api/http';
import type { Change } from '#/api/outcome';
import { idOf, type SentId } from '#/api/records';
import { readMember, readRecord } from '../records';
import { isLive, wasRaisedSince } from './rules';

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
  if (!alarm) throw unreadable();
  const recipients: unknown[] = Array.isArray(alarm.recipients) ? alarm.recipients : [];
  return { ...alarm, recipients: recipients.flatMap((entry) => recipientOf(entry as AlarmRecipient | null) ?? []) };
}

function recipientOf(entry: AlarmRecipient | null): AlarmRecipient | null {
  const memberId = idOf(entry?.member_id);
  if (!entry || !memberId) return null;
  return {
    ...entry,
    member_id: memberId,
    member_name: typeof entry.member_name === 'string' ? entry.member_name : null,
  };
}

const pathOf = (id: string, action = '') => `/alarms/${encodeURIComponent(id)}${action}`;

/** She must hear soon that it may not have gone out. Her alarm's page goes on looking. */
const RAISE_LOOK_MS = 2000;

/** Raises the user's alarm. An earlier one that is still up does not count as this one. */
export function raiseAlarm(token: string, checkinId?: SentId): Change<Alarm> {
  const body = { session_id: checkinId ?? null };
  const begunAt = Date.now();
  return {
    async send() {
      // While one alarm is active the back end begins no second.
      const options = { method: 'POST', token, body, isHeldFor: true, mayArriveTwice: true };
      const alarm = alarmOf(await apiRequest('/alarms', options));
      if (!alarm) throw unreadable();
      return alarm;
    },
    async find() {
      const alarm = await withTimeLimit(RAISE_LOOK_MS, () => getCurrentAlarm(token));
      return alarm !== null && isLive(alarm) && wasRaisedSince(alarm, begunAt) && alarm;
    },
  };
}

export const getAlarm = async (token: string, id: string) => alarmOf(await apiRequest(pathOf(id), { token }));

/** The user's own alarm, or null. */
export const getCurrentAlarm = async (token: string) =>
  alarmOf({ alarm: await readMember(token, '/alarms/current', 'alarm') });

/** An alarm, or null when the back end itself says that there is none for the user. */
export const readAlarm = (token: string, id?: string): Promise<Alarm | null> =>
  (id ? getAlarm(token, id) : getCurrentAlarm(token)).catch((error) => {
    if (isRefusal(error, 403, 404)) return null;
    throw error;
  });

export const ackAlarm = (token: string, id: string) =>
  apiRequest(pathOf(id, '/ack'), { method: 'POST', token, idempotent: true });

export const seenAlarm = (token: string, id: string) =>
  apiRequest(pathOf(id, '/seen'), { method: 'POST', token, idempotent: true });

/** Tells the owner what the member `memberId` does. To an alarm that is over there is nothing left to say. */
export const respondAlarm = (token: string, id: string, memberId: string, response: AlarmAnswer): Change => ({
  send: () => apiRequest(pathOf(id, '/respond'), { method: 'POST', token, body: { response }, isHeldFor: true }),
  async find() {
    const alarm = await readAlarm(token, id);
    if (!alarm || alarm.state === 'stood_down') return true;
    const own = alarm.recipients.find(({ member_id }) => member_id === memberId);
    // The back end may call its members by other ids here than in the session. Then the alarm tells nothing of the answer.
    if (!own) throw new ApiError(0, messages.unreachable);
    return own.response === response || (response === 'safe' && !!own.checked_safe_at);
  },
});

/** `until` calls it off: sent again after the next raise, it would end that one. */
export const standDownAlarm = (token: string, id: string, until?: AbortSignal): Change => ({
  send: () =>
    apiRequest(pathOf(id, '/stand-down'), { method: 'POST', token, idempotent: true, isHeldFor: true, until }),
  async find() {
    // One that is not found may have been raised just now: the back end's reads are behind its changes.
    const alarm = await getAlarm(token, id);
    return alarm !== null && !isLive(alarm);
  },
});
