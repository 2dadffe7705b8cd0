/** In characters. The relay ends a connection that sends a larger frame, and a repeated message would end the next one. */
const LONGEST_TEXT_CHARS = 20_000;

/** The messages that a text is sent as: none for a blank one, and several for one that is too long. */
export function partsOf(text: string): string[] {
  const trimmed = text.trim();
  if (trimmed.length <= LONGEST_TEXT_CHARS) return trimmed ? [trimmed] : [];
  const space = Math.max(trimmed.lastIndexOf(' ', LONGEST_TEXT_CHARS), trimmed.lastIndexOf('\n', LONGEST_TEXT_CHARS));
  const splitsPair = /[\uD800-\uDBFF]/.test(trimmed.charAt(LONGEST_TEXT_CHARS - 1));
  const end = space > 0 ? space : LONGEST_TEXT_CHARS - Number(splitsPair);
  return [trimmed.slice(0, end), ...partsOf(trimmed.slice(end))];
}

export type Status = 'sending' | 'failed' | 'sent' | 'delivered' | 'read';

export const randomDigits = (count: number) => Math.random().toString(36).slice(2).padEnd(count, '0').slice(0, count);

export const newMsgId = (at = Date.now()) => at.toString(36) + randomDigits(6);
/** When an id was made. */
export const timeOfMsgId = (id: string) => Number.parseInt(id.slice(0, -6), 36);
export const newCallId = () => `${Date.now().toString(36)}-${randomDigits(8)}`;

export const STATUS_RANK: Record<Status, number> = { sending: -2, failed: -1, sent: 0, delivered: 1, read: 2 };

/** Whether a message may go from one status to another by itself; it never goes back. */
export const advances = (current: Status | undefined, next: Status) =>
  STATUS_RANK[next] > STATUS_RANK[current ?? 'sent'];

export const statusForKind = (kind: string): Status => (kind === 'r' ? 'read' : 'delivered');
