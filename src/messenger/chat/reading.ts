import { receiptEnvelope } from '../core/envelope';
import { isVisible } from './conversations';
import type { EngineContext } from './engineContext';
import type { ChatMessage } from './records';
import type { Collection } from './store/collection';
import type { Threads } from './store/threads';

/** The most rows in one receipt. After a restart it is not known which rows have had one. */
const MOST_TOLD = 500;

export type Reading = ReturnType<typeof createReading>;

/** Read marks and receipts. */
export function createReading(context: EngineContext) {
  const { me, store, now } = context;
  const { messages, byGroup, lastRead, groupRead, accepted } = store;
  /** Ids of the rows for which a read receipt was sent. */
  const receipted = new Set<string>();

  /** The receipts being sent. What comes meanwhile for the same person goes a little later, in a single one. */
  const underWay = new Set<string>();

  async function sendReceipt(peer: string, kind: 'd' | 'r', ids: string[]) {
    if (ids.length === 0 || context.isClosed()) return;
    const receipt = receiptEnvelope(kind, ids);
    const name = `${kind} ${peer}`;
    if (underWay.has(name)) return context.sendLater(peer, receipt, {});
    underWay.add(name);
    const sent = await context.send(peer, receipt).catch(() => undefined);
    underWay.delete(name);
    if (!sent?.reached && !context.isClosed()) context.sendLater(peer, receipt, {});
  }

  /**
   * Sets the read mark to now, or to the latest row: the phone's clock may have been ahead. False when no row is newer
   * than the mark.
   */
  function moveMark(marks: Collection<number>, id: string, rows: ChatMessage[]) {
    const latest = rows.reduce((time, { ts }) => Math.max(time, ts), 0);
    if (latest <= (marks.get(id) ?? 0)) return false;
    marks.set(id, Math.max(now(), latest));
    return true;
  }

  /** Sends each sender one receipt for the rows that have none yet, unless read receipts are off. */
  async function tellRead(rows: { id: string; sender: string }[]) {
    const unreceipted = rows.filter(({ id }) => !receipted.has(id)).slice(-MOST_TOLD);
    if (unreceipted.length === 0 || !(await store.isOn('readReceipts'))) return;
    const bySender = new Map<string, string[]>();
    for (const { id, sender } of unreceipted) {
      receipted.add(id);
      bySender.set(sender, [...(bySender.get(sender) ?? []), id]);
    }
    for (const [sender, ids] of bySender) sendReceipt(sender, 'r', ids);
  }

  /** Removes text and file of a one-time row. Gives the row as it was, or undefined if it cannot be opened. */
  function spend(threads: Threads, thread: string, id: string) {
    const row = threads.row(thread, id);
    if (!row?.oneTime || row.out || row.spent) return undefined;
    threads.change(thread, id, ({ media: _, ...held }) => ({ ...held, text: '', spent: true }));
    return row;
  }

  return {
    sendReceipt,
    /**
     * The time of a row that arrives now. It is later than the thread's read mark even if the phone's clock was set back
     * since: otherwise the row would count as read.
     */
    arrivalTime: (thread: string) => Math.max(now(), (lastRead.get(thread) ?? groupRead.get(thread) ?? 0) + 1),
    clear: () => receipted.clear(),

    actions: {
      markRead(peer: string) {
        const inbound = messages.rows(peer).filter((row) => !row.out && isVisible(row));
        // Reading a message request sends no receipt.
        if (moveMark(lastRead, peer, inbound) && accepted.has(peer)) {
          tellRead(inbound.map(({ id }) => ({ id, sender: peer })));
        }
      },

      markGroupRead(group: string) {
        const inbound = byGroup.rows(group).filter((row) => !row.out);
        if (!moveMark(groupRead, group, inbound)) return;
        tellRead(inbound.flatMap(({ id, sender }) => (sender && sender !== me ? [{ id, sender }] : [])));
      },

      openOneTime(peer: string, id: string) {
        if (spend(messages, peer, id) && accepted.has(peer)) tellRead([{ id, sender: peer }]);
      },

      openGroupOneTime(group: string, id: string) {
        const sender = spend(byGroup, group, id)?.sender;
        if (sender && sender !== me) tellRead([{ id, sender }]);
      },
    },
  };
}
