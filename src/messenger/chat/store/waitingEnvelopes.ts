import { parseJson } from '#/api/http';
import { isRecord } from '#/api/records';
import { ignoreFailure } from '#/base/inBackground';
import { bytesToUtf8, utf8ToBytes } from '#/platform/crypto';
import { isText } from '../../core/fields';
import { newMsgId, timeOfMsgId } from '../../core/messages';
import type { AccountRecords } from '../../core/recordStore';
import type { RecordWriter } from './recordWriter';

const FILE_PREFIX = 'wait-';
const MOST_ENVELOPES = 2000;
/** A few large files of one sender. */
const MOST_OF_SENDER = { count: 500, characters: 16_000_000 };
/** What is missing of a file, or a key, does not come after two months. */
const LONGEST_WAIT_MS = 60 * 24 * 60 * 60 * 1000;

/** When the file was named. */
const timeOfWaiting = (file: string) => timeOfMsgId(file.slice(FILE_PREFIX.length)) || 0;

/** An envelope as it came. */
export interface HeldEnvelope {
  from: string;
  text: string;
  /** When the relay got it, where that is known. */
  sentAt?: number;
}

interface Waiting {
  /** What has to arrive before the envelope can be filed. */
  topic: string;
  /** Identifies the envelope within its topic, so that repetitions are stored once. */
  id: string;
  /** Who sent it. */
  from: string;
  file: string;
  size: number;
  /** Set when the envelope was held again during a retry, and therefore stays. */
  wanted: boolean;
}

/** How much of one kind a sender may have waiting in a topic. What comes after that is dropped. */
export interface WaitingRoom {
  /** How the ids of this kind begin. */
  beginning: string;
  count: number;
  characters?: number;
}

/**
 * Envelopes that cannot be filed yet: parts of an unfinished file, group texts without their key. They are stored, so
 * that their frames can be acknowledged. When there are too many of them, or one sender's take too much room, the
 * oldest go.
 */
export class WaitingEnvelopes {
  /** Oldest first. */
  private waiting = new Map<string, Waiting>();
  private unreadable: string[] = [];
  private lastAt = 0;
  /** The envelopes that have been received again, by topic, while others of it follow. */
  private retried = new Map<string, Set<Waiting>>();

  constructor(
    private readonly records: AccountRecords,
    private readonly writer: RecordWriter,
  ) {}

  async load() {
    const files = (await this.records.fileNames()).filter((name) => name.startsWith(FILE_PREFIX)).sort();
    const stored = await Promise.all(files.map((file) => this.read(file)));
    for (const [index, file] of files.entries()) {
      const envelope = stored[index];
      if (envelope) this.add({ ...envelope, file, size: envelope.text.length, wanted: true });
      else this.unreadable.push(file);
      // The phone's clock may have been set back since.
      this.lastAt = Math.max(this.lastAt, timeOfWaiting(file));
    }
  }

  /** Removes what has waited in vain, and what cannot be read. */
  removeOld(now: number) {
    for (const waiting of this.waiting.values()) {
      if (now - timeOfWaiting(waiting.file) > LONGEST_WAIT_MS) this.remove(waiting);
    }
    for (const file of this.unreadable.splice(0)) this.removeFile(file);
  }

  hold(topic: string, id: string, envelope: HeldEnvelope, room?: WaitingRoom) {
    const { from, text } = envelope;
    const held = this.waiting.get(keyOf({ topic, id }));
    if (held) {
      held.wanted = true;
      return;
    }
    if (room && !this.hasRoom(topic, from, text, room)) return;
    // The names keep the order of what comes within a millisecond.
    this.lastAt = Math.max(this.lastAt + 1, Date.now());
    const file = FILE_PREFIX + newMsgId(this.lastAt);
    this.writer.add(file, 'file', () =>
      this.records.saveFile(file, utf8ToBytes(JSON.stringify({ topic, id, ...envelope }))),
    );
    this.add({ topic, id, from, file, size: text.length, wanted: true });
    const ofSender = this.ofSender(from);
    let characters = sizeOf(ofSender);
    for (const [index, oldest] of ofSender.entries()) {
      if (characters <= MOST_OF_SENDER.characters && ofSender.length - index <= MOST_OF_SENDER.count) break;
      characters -= oldest.size;
      this.remove(oldest);
    }
    const [oldest] = this.waiting.values();
    if (oldest && this.waiting.size > MOST_ENVELOPES) this.remove(oldest);
  }

  topics = () => new Set([...this.waiting.values()].map(({ topic }) => topic));

  /**
   * Receives all envelopes of a topic again, oldest first, and removes those that are not held again. What is held for
   * the first time meanwhile follows. Another call meanwhile begins anew with the oldest: its reason may open them.
   */
  async retry(topic: string, receive: (from: string, text: string, sentAt?: number) => void) {
    const underWay = this.retried.get(topic);
    if (underWay) return underWay.clear();
    const tried = new Set<Waiting>();
    this.retried.set(topic, tried);
    const next = () => this.of(topic).find((waiting) => !tried.has(waiting));
    try {
      for (let waiting = next(); waiting; waiting = next()) {
        tried.add(waiting);
        await this.writer.stored().catch(ignoreFailure);
        const envelope = await this.read(waiting.file);
        if (!this.isHeld(waiting) || !tried.has(waiting)) continue;
        waiting.wanted = false;
        if (envelope) receive(waiting.from, envelope.text, envelope.sentAt);
        if (!waiting.wanted) this.remove(waiting);
      }
    } finally {
      this.retried.delete(topic);
    }
  }

  /** Whether something new has to wait, since older envelopes of its topic are being received again. */
  comesBefore = (topic: string, id: string) => this.retried.has(topic) && !this.waiting.has(keyOf({ topic, id }));

  /** What was held before a time and still waits. */
  heldBefore = (topic: string, time: number) => this.of(topic).filter(({ file }) => timeOfWaiting(file) < time);

  drop(topic: string) {
    for (const waiting of this.of(topic)) this.remove(waiting);
  }

  /** Removes what a sender has waiting, but for the envelopes that `isKept` names. */
  dropFrom(from: string, isKept: (topic: string, id: string) => boolean) {
    for (const waiting of this.ofSender(from)) if (!isKept(waiting.topic, waiting.id)) this.remove(waiting);
  }

  clear() {
    for (const waiting of this.waiting.values()) this.remove(waiting);
  }

  private of = (topic: string) => [...this.waiting.values()].filter((waiting) => waiting.topic === topic);

  private ofSender = (from: string) => [...this.waiting.values()].filter((waiting) => waiting.from === from);

  private hasRoom(topic: string, from: string, text: string, { beginning: start, count, characters }: WaitingRoom) {
    const same = this.of(topic).filter((waiting) => waiting.from === from && waiting.id.startsWith(start));
    return same.length < count && sizeOf(same) + text.length <= (characters ?? Number.POSITIVE_INFINITY);
  }

  private add(waiting: Waiting) {
    this.waiting.set(keyOf(waiting), waiting);
  }

  /** The same envelope may have come again since this one was removed. */
  private isHeld = (waiting: Waiting) => this.waiting.get(keyOf(waiting)) === waiting;

  private remove(waiting: Waiting) {
    if (!this.isHeld(waiting)) return;
    this.waiting.delete(keyOf(waiting));
    this.removeFile(waiting.file);
  }

  private removeFile(file: string) {
    this.writer.add(file, 'removal', () => this.records.removeFile(file));
  }

  private async read(file: string) {
    const bytes = await this.records.loadFile(file);
    const stored = bytes && parseJson(bytesToUtf8(bytes));
    if (!isRecord(stored)) return undefined;
    const { topic, id, from, text, sentAt } = stored;
    if (!isText(topic) || !isText(id) || !isText(from) || !isText(text)) return undefined;
    return { topic, id, from, text, sentAt: typeof sentAt === 'number' ? sentAt : undefined };
  }
}

const sizeOf = (held: Waiting[]) => held.reduce((sum, { size }) => sum + size, 0);
const keyOf = ({ topic, id }: Pick<Waiting, 'topic' | 'id'>) => `${topic} ${id}`;
