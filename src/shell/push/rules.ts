import { backEndNow } from '#/api/backEndClock';
import type { Destination } from '#/navigation';
import type { PushData } from '#/platform/push.types';

/** The page that a safety push leads to. */
export type PanicRoute = Extract<Destination, { route: 'Nudge' | 'AlarmAlert' | 'YourThree' }>;

/** Minutes that a nudge speaks of when it does not say when the check-in runs out. */
const NUDGE_MINUTES = 5;

/** The events that open a conversation. */
export const MESSAGE_PUSH_EVENTS = ['messages.new_message', 'shout.answer_received'];

export function panicRouteFor(data: PushData | null | undefined): PanicRoute | null {
  switch (data?.type) {
    case 'nudge':
      return { route: 'Nudge', params: data.session_id ? { sessionId: data.session_id } : {} };
    case 'alarm':
      return alarmRoute(data);
    case 'alarm_update':
      return data.stood_down === '1' ? alarmRoute(data) : null;
    case 'circle_invite':
      return { route: 'YourThree' };
    default:
      return null;
  }
}

function alarmRoute({ alarm_id: alarmId, owner_name: ownerName }: PushData): PanicRoute | null {
  if (!alarmId) return null;
  return { route: 'AlarmAlert', params: { alarmId, ...(ownerName && { ownerName }) } };
}

export function messagePeerFor(data: PushData | null | undefined): string | null {
  return (MESSAGE_PUSH_EVENTS.includes(data?.event_type ?? '') && data?.thread_id) || null;
}

export const isLiveExpiring = (data: PushData | null | undefined): boolean =>
  data?.event_type === 'escorts.live_expiring';

/** Whole minutes until a nudged check-in runs out. */
export function nudgeMinutesLeft({ due_at: dueAt }: PushData, now = backEndNow()): number {
  const due = Date.parse(dueAt ?? '');
  return Number.isNaN(due) ? NUDGE_MINUTES : Math.max(0, Math.round((due - now) / 60000));
}
