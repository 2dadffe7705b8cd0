/*
 * Turns the stored rows of one-to-one threads into list entries with preview, time and unread
 * count, and files rows that come from elsewhere. Whether a peer stands in `accepted` decides
 * between conversations and requests; filing an own row or accepting a request puts the peer
 * there. The reads work on the shared store, so filing a row needs no separate update of the
 * lists.
 */
import { MEDIA_MAX_BYTES } from '../core/media';
import type { EngineContext } from './engineContext';
import { colorFor, initialOf, type People } from './people';
import type { ChatMessage, ConversationSummary, PreviewKind } from './records';
import { createWatches } from './store/watch';

export type Conversations = ReturnType<typeof createConversations>;

/** Calls that the user answered or declined do not count as unread. */
const isAnsweredCall = ({ call }: ChatMessage) => call?.outcome === 'connected' || call?.outcome === 'declined';

/**
 * The notice about a changed phone stays in the thread but is left out of summaries; a thread with
 * nothing else gets no list entry.
 */
export const isVisible = (row: ChatMessage) => row.system !== 'phoneChanged';
export const isVoiceNote = ({ mime }: { mime: string }) => mime.startsWith('audio/');
/** Its file can never be sent. */
export const isTooLarge = ({ media }: ChatMessage) => media !== undefined && media.size > MEDIA_MAX_BYTES;

/** When the message was sent; where that is not known, when it arrived. */
export const shownTime = ({ sentAt, ts }: Pick<ChatMessage, 'sentAt' | 'ts'>) => sentAt ?? ts;

/** "HH:MM" on this phone's clock. */
export function clockTime(ts: number): string {
  const at = new Date(ts);
  return [at.getHours(), at.getMinutes()].map((part) => String(part).padStart(2, '0')).join(':');
}

/**
 * The order of the checks counts: an opened row reads as spent before its one-time kind is
 * considered. An incoming one-time "hi" is hidden behind a label, while its sender sees "hi".
 */
export function previewOf(row: ChatMessage): [preview: string, kind?: PreviewKind] {
  const { system, spent, oneTime, out, media, text } = row;
  if (system === 'prePhone') return ['Messages from before this phone', 'prePhone'];
  if (system === 'undecryptable') return ['Couldn’t open a message', 'undecryptable'];
  if (spent) return ['Opened, no longer available', 'spent'];
  if (oneTime && !out) {
    if (!media) return ['Message, opens once', 'messageOnce'];
    return isVoiceNote(media) ? ['Voice note, plays once', 'voiceOnce'] : ['Photo, one time only', 'photoOnce'];
  }
  if (!media) return [text];
  return isVoiceNote(media) ? ['Voice note', 'voice'] : ['Photo', 'photo'];
}

/** One-to-one threads: filing rows, and the lists of conversations and requests. */
export function createConversations({ store, now }: EngineContext, people: People) {
  const { messages, accepted, peers, lastRead, timers, archived, shoutRefByPeer, promotedShouts } = store;

  // Sent at 22:00 and received at 06:00, a message shows 22:00 but is sorted and counted as unread
  // by 06:00. Otherwise a late message could slip below the last look unnoticed.
  function summarise(peer: string): ConversationSummary | undefined {
    const rows = messages.rows(peer).filter(isVisible);
    const last = rows.at(-1);
    if (!last) return undefined;
    const readAt = lastRead.get(peer) ?? 0;
    const { colorIndex = colorFor(peer), avatar } = peers.get(peer) ?? {};
    const handle = people.handleOf(peer);
    const [preview, previewKind] = previewOf(last);
    return {
      userId: peer,
      handle,
      initial: initialOf(handle),
      colorIndex,
      avatar,
      preview,
      previewKind,
      time: clockTime(shownTime(last)),
      ts: last.ts,
      shownAt: shownTime(last),
      unread: rows.filter((row) => !row.out && row.ts > readAt && !isAnsweredCall(row)).length,
      lastInbound: !last.out,
      lastOut: last.out,
      lastStatus: last.out ? last.status : undefined,
      fromShout: shoutRefByPeer.has(peer) && !promotedShouts.has(peer),
    };
  }

  const summaryOf = createWatches(summarise);

  const list = (isAccepted: boolean) =>
    messages
      .ids()
      .flatMap((peer) => (accepted.has(peer) === isAccepted ? (summaryOf(peer) ?? []) : []))
      .sort((a, b) => b.ts - a.ts);

  const accept = (peer: string) => accepted.set(peer, true);

  return {
    accept,

    /** The expiry of an own row that is sent now. */
    expiryFor(peer: string) {
      // Without a timer the result is an empty object, so spreading it adds no expiry. A timer of
      // 30 gives now plus 30,000 ms.
      const seconds = timers.get(peer) ?? 0;
      return seconds > 0 ? { expiresAt: now() + seconds * 1000 } : {};
    },

    /** Files a row that was not written on this phone. Its id is new to the thread. */
    file(peer: string, row: ChatMessage, beforeRow?: string) {
      // An expiry that the row brings along wins, and an incoming row gets none here. Call this as
      // a method, because it needs `this`. An own row also accepts the peer, while an incoming one
      // takes the thread out of the archive.
      const expiry = row.out && row.expiresAt === undefined ? this.expiryFor(peer) : {};
      messages.append(peer, { ...row, ...expiry }, beforeRow);
      people.touch(peer, row.ts);
      if (row.out) accept(peer);
      else archived.delete(peer);
    },

    reads: {
      messagesFor: (peer: string) => messages.rows(peer),
      conversations: () => list(true),
      requests: () => list(false),
      isAccepted: (peer: string) => accepted.has(peer),
    },

    actions: {
      acceptRequest: accept,
      promoteShoutToMessages: (peer: string) => promotedShouts.set(peer, true),
    },
  };
}
