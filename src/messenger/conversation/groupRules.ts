import type { ChatMessage } from '../chat/records';
import type { Status } from '../core/messages';

const listOf = (names: readonly string[]): string =>
  names.length < 2 ? names.join() : `${names.slice(0, -1).join(', ')} and ${names.at(-1)}`;

/** With which members the safety words were compared; null when there are no others. */
export function safetyLine(members: readonly { name: string; isChecked: boolean }[]): string | null {
  const names = (isChecked: boolean) => members.filter((each) => each.isChecked === isChecked).map(({ name }) => name);
  const [matched, open] = [names(true), names(false)];
  if (members.length === 0) return null;
  if (open.length === 0) return `Safety words matched with ${listOf(matched)}`;
  if (matched.length === 0) return `Not yet matched safety words with ${listOf(open)}`;
  return `Matched with ${listOf(matched)} · not yet with ${listOf(open)}`;
}

/** The delivery state of an own message: the one that every other member has reached. */
export function groupStatus(
  { status, readBy = [], deliveredTo = [] }: Pick<ChatMessage, 'status' | 'readBy' | 'deliveredTo'>,
  others: readonly string[],
): Status | undefined {
  const isOut = status === 'sent' || status === 'delivered' || status === 'read';
  if (!isOut || others.length === 0) return status;
  if (others.every((member) => readBy.includes(member))) return 'read';
  // A read receipt stands for the delivered receipt, which may have been lost.
  return others.every((member) => deliveredTo.includes(member) || readBy.includes(member)) ? 'delivered' : 'sent';
}
