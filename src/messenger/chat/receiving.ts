import { log } from '#/base/log';
import type { MediaChunk, MessageEnvelope } from '../core/envelope';
import { parseEnvelope } from '../core/envelopeParser';
import { isText } from '../core/fields';
import type { ChatMedia } from '../core/media';
import { type AssembledMedia, MediaAssembler } from '../core/media';
import { advances, statusForKind } from '../core/messages';
import { type CallSignals, callTopic } from './calls';
import type { Conversations } from './conversations';
import type { Directory } from './directory';
import type { EngineContext } from './engineContext';
import type { GroupReceiving } from './groups/groupReceiving';
import type { HistoryReceiving } from './history/historyReceiving';
import type { People } from './people';
import type { Reading } from './reading';
import type { ChatMessage } from './records';
import type { ThreadSettings } from './threadSettings';

const MEDIA_TYPES = [
  'image/jpeg',
  'image/png',
  'image/webp',
  'image/gif',
  'image/heic',
  'audio/mp4',
  'audio/aac',
  'audio/mpeg',
  'audio/ogg',
  'audio/webm',
  'audio/wav',
];

/** Maps the peer's text to a known type, because the type goes into data addresses and to players. */
function readMediaType(mime: string): string {
  const [type = ''] = mime.toLowerCase().split(';');
  return MEDIA_TYPES.find((known) => known === type.trim()) ?? (type.startsWith('audio/') ? 'audio/mp4' : 'image/jpeg');
}

/** Subjects stand in one line. A peer may write any length. */
const LONGEST_SUBJECT_CHARS = 200;

const isBase64 = (text: string) => text.length % 4 === 0 && /^[a-z0-9+/]*={0,2}$/i.test(text);

const mediaOf = ({ mime, b64, name, dur }: AssembledMedia): ChatMedia => ({
  mime: readMediaType(mime),
  b64,
  name,
  durationMs: dur,
});

/** The marks of a message as its row has them. Its time runs from `since`. */
export const marksOf = ({ ot, dm, fw }: Pick<MessageEnvelope, 'ot' | 'dm' | 'fw'>, since: number) => ({
  ...(ot && { oneTime: true as const }),
  ...(dm && { expiresAt: since + dm * 1000 }),
  ...(fw && { forwarded: true as const }),
});

interface Parts {
  conversations: Conversations;
  directory: Directory;
  people: People;
  reading: Reading;
  threadSettings: ThreadSettings;
  groups: GroupReceiving;
  history: HistoryReceiving;
  calls: CallSignals;
}

/** How a message came. Neither is known of one that was stored meanwhile. */
export interface Arrival {
  /** When the relay got it, by its own clock. */
  sentAt?: number;
  /** The sender's device, where it named one. */
  device?: string;
}

type SentTime = Pick<ChatMessage, 'sentAt'>;

export type Receiving = ReturnType<typeof createReceiving>;

/** Files decrypted envelopes. A repeated one changes nothing. */
export function createReceiving(context: EngineContext, parts: Parts) {
  const { me, store, now } = context;
  const { messages, byGroup, subjects, shoutRefByPeer, promotedShouts, accepted, blocked, waiting, changes } = store;
  const { conversations, directory, people, reading, threadSettings, groups, history, calls } = parts;
  const assembler = new MediaAssembler();

  /** Gives the file when its last part arrives. Earlier parts are stored, since their frames are acknowledged. */
  function assemble(origin: string, from: string, chunk: MediaChunk, text: string): ChatMedia | undefined {
    const topic = `file ${origin} ${from} ${chunk.id}`;
    const whole = assembler.add(chunk, `${origin} ${from}`);
    if (!whole) {
      waiting.hold(topic, String(chunk.seq), { from, text });
      return undefined;
    }
    waiting.drop(topic);
    if (isBase64(whole.b64)) return mediaOf(whole);
    log.warn('receive', 'a file was damaged');
    return undefined;
  }

  /** Whether the row was new. */
  function fileInbound(peer: string, row: Omit<ChatMessage, 'out' | 'ts'>, media?: ChatMedia): boolean {
    const isNew = !messages.has(peer, row.id);
    // A message to the own account counts as an own row.
    const side = peer === me ? { out: true, status: 'sent' as const } : { out: false };
    if (isNew) {
      const ts = reading.arrivalTime(peer);
      conversations.file(peer, { ...row, ...side, ts, ...(media && { media: store.files.keep(media) }) });
    }
    if (peer !== me) reading.sendReceipt(peer, 'd', [row.id]);
    return isNew;
  }

  function noteSender(from: string, postRef?: string) {
    directory.register(from);
    people.noteProvenance(from, postRef ? 'shout' : 'they-first');
    threadSettings.peerStopped(from);
    if (!postRef || shoutRefByPeer.has(from)) return;
    // A conversation that was there before the answer stays under Messages.
    if (messages.rows(from).length > 0) promotedShouts.set(from, true);
    shoutRefByPeer.set(from, postRef);
  }

  function onChunk(from: string, chunk: MediaChunk, text: string, sent: SentTime): boolean {
    const group = chunk.g;
    const part = `${chunk.id} ${chunk.seq}`;
    // With the id of another member's next message, it would keep that one from being shown.
    if (group && !chunk.id.startsWith(`gx:${from}:`)) return false;
    if (group && from !== me && !groups.mayFile(group, part, { from, text, ...sent })) return false;
    if (from !== me) noteSender(from);
    const media = assemble('live', from, chunk, text);
    if (media && group) {
      const { id } = chunk;
      const own = from === me;
      if (!byGroup.has(group, id)) {
        const ts = reading.arrivalTime(group);
        const row = { id, text: '', out: own, ts, ...sent, sender: from, ...marksOf(chunk, now()) };
        byGroup.append(group, { ...row, media: store.files.keep(media), ...(own && { status: 'sent' }) });
      }
      if (!own) reading.sendReceipt(from, 'd', [id]);
    } else if (media) {
      fileInbound(from, { id: chunk.id, text: '', ...sent, ...marksOf(chunk, now()) }, media);
    }
    return chunk.rs === 1;
  }

  /** What this account wrote on another of its devices. */
  function onOwnCopy(to: string, text: string, ts: number, whole: string) {
    const copy = parseEnvelope(text);
    if (copy.k !== 'm' && (copy.k !== 'x' || copy.g)) return;
    const media = copy.k === 'x' ? assemble('own', me, copy, whole) : undefined;
    if ((copy.k === 'x' && !media) || messages.has(to, copy.id)) return;
    directory.register(to);
    const body = copy.k === 'm' ? { text: copy.body } : { text: '', media: media && store.files.keep(media) };
    conversations.file(to, { id: copy.id, ...body, out: true, ts, status: 'sent', ...marksOf(copy, ts) });
  }

  async function onReceipt(from: string, kind: 'd' | 'r', ids: string[], device?: string) {
    context.noteReceipts(from, ids, device);
    if (kind === 'r' && !(await store.isOn('readReceipts'))) return;
    const status = statusForKind(kind);
    changes.gather(() => {
      // A text that was taken for lost may have arrived all the same.
      messages.markRows(from, new Set(ids), (row) =>
        row.out && advances(row.status, status) ? { ...row, status } : row,
      );
      groups.onReceipt(from, kind, ids);
    });
  }

  /**
   * Gives true when a repeated message was missing here. Messages of blocked people are dropped, but not the keys and
   * changes of common groups, which other members' messages depend on.
   */
  function file(from: string, text: string, { sentAt, device }: Arrival): boolean {
    // Where the phone's clock is behind the relay's, only the time of arrival makes sense.
    const sent: SentTime = sentAt !== undefined && sentAt <= now() ? { sentAt } : {};
    const envelope = parseEnvelope(text);
    const isBlocked = blocked.has(from);
    switch (envelope.k) {
      case 'm': {
        if (isBlocked) return false;
        noteSender(from, envelope.sc);
        const { id, body, rs } = envelope;
        return fileInbound(from, { id, text: body, ...sent, ...marksOf(envelope, now()) }) && rs === 1;
      }
      case 'x':
        return !isBlocked && onChunk(from, envelope, text, sent);
      case 'r':
        onReceipt(from, envelope.kind, envelope.ids.filter(isText), device);
        return false;
      case 't':
        if (!isBlocked) threadSettings.peerTypes(from);
        return false;
      case 'subj': {
        const { origin, subject, ref, ts } = envelope;
        const isNewer = ts > (subjects.get(from)?.ts ?? Number.NEGATIVE_INFINITY);
        if (isBlocked || !isNewer) return false;
        const shown = subject?.slice(0, LONGEST_SUBJECT_CHARS) ?? null;
        const isRef = ref && ref.length <= LONGEST_SUBJECT_CHARS;
        subjects.set(from, { origin, subject: shown, ...(isRef && { ref }), ts, by: 'them' });
        return false;
      }
      case 'sync':
        if (from === me && envelope.to && envelope.to !== me) onOwnCopy(envelope.to, envelope.m, envelope.ts, text);
        return false;
      case 'acct':
        if (from === me) history.receive(envelope, (chunk) => assemble('history', me, chunk, text));
        return false;
      case 'call':
        if (envelope.s.t !== 'offer' || (accepted.has(from) && !isBlocked)) {
          calls.onSignal(from, envelope.s, text, sentAt);
        }
        return false;
      case 'gcall':
        if (!isBlocked) calls.onGroupSignal(from, envelope.s, sentAt);
        return false;
      case 'gsk':
      case 'g':
      case 'gm':
        groups.receive(from, envelope, sent.sentAt);
        return false;
      case 'ignore':
        return false;
    }
  }

  /** Drops an envelope that fails, since it would fail again each time the relay offers it. */
  function receive(from: string, text: string, arrival: Arrival = {}): boolean {
    try {
      return changes.gather(() => file(from, text, arrival));
    } catch (error) {
      log.warn('receive', 'an envelope was dropped', error);
      return false;
    }
  }

  const receiveHeld = (from: string, text: string, sentAt?: number) => receive(from, text, { sentAt });

  return {
    receive,

    /** Continues with what was there in part when the app ended: texts for groups, files, a ringing call. */
    async resume() {
      groups.resume();
      const isUnfinished = (topic: string) => topic.startsWith('file ') || topic.startsWith(callTopic(''));
      for (const topic of waiting.topics()) if (isUnfinished(topic)) await waiting.retry(topic, receiveHeld);
    },

    clear: () => assembler.clear(),
  };
}
