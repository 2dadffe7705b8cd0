export type Status = 'sending' | 'failed' | 'sent' | 'delivered' | 'read';

export const randomDigits = (count: number) => Math.random().toString(36).slice(2).padEnd(count, '0').slice(0, count);

export const newMsgId = () => Date.now().toString(36) + randomDigits(6);
export const newCallId = () => `${Date.now().toString(36)}-${randomDigits(8)}`;

export const STATUS_RANK: Record<Status, number> = { sending: -2, failed: -1, sent: 0, delivered: 1, read: 2 };

/** Whether a message may go from one status to another by itself; it never goes back. */
export const advances = (current: Status | undefined, next: Status) =>
  STATUS_RANK[next] > STATUS_RANK[current ?? 'sent'];

export const statusForKind = (kind: string): Status => (kind === 'r' ? 'read' : 'delivered');
