import type { BlockedEnquiry, EnquiryConversation, EnquiryMessage } from './client';

/** Stands for a missing name. */
const NAMELESS = 'Member';

export const nameOf = ({ counterparty }: Pick<EnquiryConversation | BlockedEnquiry, 'counterparty'>): string =>
  counterparty?.name?.trim() || NAMELESS;

export const isClosed = ({ status }: { status: string }): boolean => status === 'closed';

const MINUTE_MS = 60000;

/** How long ago a message came: "now", "5m", "3h", "Yesterday", "4d", then its date. Empty for what is no time. */
export function ageLabel(at: string | undefined, now: number): string {
  const then = Date.parse(at ?? '');
  if (Number.isNaN(then)) return '';
  const minutes = Math.floor((now - then) / MINUTE_MS);
  const hours = Math.floor(minutes / 60);
  const days = Math.floor(hours / 24);
  if (minutes < 1) return 'now';
  if (minutes < 60) return `${minutes}m`;
  if (hours < 24) return `${hours}h`;
  if (days === 1) return 'Yesterday';
  if (days < 7) return `${days}d`;
  return new Date(then).toLocaleDateString(undefined, { day: '2-digit', month: 'short' });
}

/** The day of a date, such as "3 Mar", its month in the app's language; empty for what is no time. */
export function dayLabel(at: string | undefined, language: string): string {
  const then = new Date(at ?? '');
  if (Number.isNaN(then.getTime())) return '';
  return `${then.getDate()} ${then.toLocaleDateString(language, { month: 'short' })}`;
}

/** The ids of the messages that are the first ones of their day. */
export const firstOfDays = (messages: readonly Pick<EnquiryMessage, 'id' | 'created_at'>[]): ReadonlySet<string> => {
  const days = new Map(messages.toReversed().map(({ id, created_at }) => [new Date(created_at).toDateString(), id]));
  return new Set(days.values());
};

/** The hour and minute of a message in the phone's own form. */
export function timeLabel(at: string): string {
  const then = Date.parse(at);
  return Number.isNaN(then) ? '' : new Date(then).toLocaleTimeString(undefined, { hour: 'numeric', minute: '2-digit' });
}
