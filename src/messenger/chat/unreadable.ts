import { log } from '#/base/log';
import { newMsgId } from '../core/messages';
import type { Directory } from './directory';
import type { EngineContext } from './engineContext';
import type { ChatMessage } from './records';

export type Unreadable = ReturnType<typeof createUnreadable>;

const isTransient = (row: ChatMessage) => row.system === 'undecryptable' && !row.permanent;

/** Rows that count messages which could not be opened. Each message that is sent again lowers the count. */
export function createUnreadable({ store, relay, now }: EngineContext, directory: Directory) {
  const { messages, processed } = store;
  /** By peer: messages that could not be opened and were not sent again yet. */
  const missing = new Map<string, number>();
  /** Of these, how many were counted before the app started: the relay may offer them once more. */
  const countedBefore = new Map<string, number>();
  /** The same for messages from before this phone. */
  const missingFromBefore = new Map<string, number>();
  /** Frames that the relay keeps until they can be opened, with who sent them. */
  const kept = new Map<string, string>();

  const marker = (id: string, fields: Partial<ChatMessage>): ChatMessage => ({
    id: id + newMsgId(),
    text: '',
    out: false,
    ts: now(),
    ...fields,
  });

  /** After a restart, counting continues from the stored row. */
  function missingFrom(peer: string): number {
    const held = missing.get(peer);
    if (held !== undefined) return held;
    const shown = messages.rows(peer).find(isTransient)?.count ?? 0;
    missing.set(peer, shown);
    countedBefore.set(peer, shown);
    return shown;
  }

  function isCounted(peer: string, frame: string): boolean {
    if (kept.has(frame)) return true;
    const before = missingFrom(peer) > 0 ? (countedBefore.get(peer) ?? 0) : 0;
    if (before > 0) countedBefore.set(peer, before - 1);
    return before > 0;
  }

  function countMissing(peer: string, change: number) {
    const count = Math.max(0, missingFrom(peer) + change);
    missing.set(peer, count);
    const held = messages.rows(peer).find(isTransient);
    messages.removeRows(isTransient, peer);
    if (count === 0) return;
    const row = marker('u', { system: 'undecryptable', count });
    messages.append(peer, { ...row, id: held?.id ?? row.id });
  }

  return {
    /**
     * `isKept`: the frame was not acknowledged, so the relay keeps it. Otherwise a new session was begun and the peer
     * sends the message again. Each frame is counted once.
     */
    onUnreadable(peer: string, frame: string, isKept: boolean) {
      directory.register(peer);
      const isKnown = isCounted(peer, frame);
      if (isKept) kept.set(frame, peer);
      else kept.delete(frame);
      if (!isKnown) countMissing(peer, 1);
    },

    onPrePhone(peer: string) {
      directory.register(peer);
      missingFromBefore.set(peer, (missingFromBefore.get(peer) ?? 0) + 1);
      const isShown = messages.rows(peer).some((row) => row.system === 'prePhone');
      if (!isShown) messages.append(peer, marker('h', { system: 'prePhone' }));
    },

    /** The relay has deleted a frame that was never opened. */
    onExpired(frame: string) {
      const peer = kept.get(frame);
      if (peer === undefined) {
        log.warn('relay', 'a held message expired unattributed (never decrypted, no peer)');
        return;
      }
      kept.delete(frame);
      processed.add(frame);
      directory.register(peer);
      messages.append(peer, marker('x', { system: 'undecryptable', count: 1, permanent: true }));
      countMissing(peer, -1);
    },

    /** A message that was sent again has been read. */
    onRecovered(peer: string) {
      const before = missingFromBefore.get(peer) ?? 0;
      if (before > 0) {
        missingFromBefore.set(peer, before - 1);
        if (before === 1) messages.removeRows((row) => row.system === 'prePhone', peer);
      } else if (missingFrom(peer) > 0) {
        countMissing(peer, -1);
      } else {
        const lost = messages.rows(peer).find((row) => row.system === 'undecryptable' && row.permanent);
        if (lost) messages.removeRows((row) => row === lost, peer);
      }
    },

    /** Acknowledges the peer's kept frames: with a new session the peer sends the messages again. */
    releaseKept(peer: string) {
      for (const [frame, sender] of kept) {
        if (sender !== peer) continue;
        processed.add(frame);
        relay.relayRecv(frame);
        kept.delete(frame);
      }
    },

    clear() {
      for (const held of [missing, countedBefore, missingFromBefore, kept]) held.clear();
    },
  };
}
