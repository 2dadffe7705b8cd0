import { ignoreFailure } from '#/base/inBackground';
import { type CipherMessage, type CipherTag, encrypt } from '../chains';
import type { ChainSession, HandshakeHeader } from '../handshake';
import type { Install } from './install';
import { sharedWrite } from './ownRecord';
import { isAddressOf, type PeerAddress } from './peerAddress';
import {
  type Initiated,
  isOldRepeat,
  type Opened,
  openOrAnswer,
  openWith,
  readableSessions,
  type SessionRecord,
  sessionsBefore,
  settled,
  wasOpened,
} from './sessionRecord';

/** The most sessions per user. The oldest are dropped, so that invented devices cannot fill the memory. */
const MOST_ADDRESSES = 50;
const HEAL_PAUSE_MS = 15000;

/** A text and what is left to do once it is stored. */
export interface Held extends Opened {
  /** Deletes the message key. */
  release(): Promise<void>;
}

/** The sessions with everybody, by address. Each has a record of its own. */
export class SessionStore {
  private sessions = new Map<string, SessionRecord>();
  /** Addresses with changes that are not stored yet. */
  private readonly changed = new Set<string>();
  private isCleared = false;
  /** Messages of an address that could not be opened since one last was. */
  private readonly failures = new Map<string, number>();
  /** When a session was last begun anew because messages could not be opened. */
  private readonly healedAt = new Map<string, number>();
  /** Keys of the messages whose texts the chats are storing. */
  private readonly filing = new Set<string>();
  /** Earlier versions kept all sessions in the one record of this name. */
  private readonly wholeRecord: string;
  private readonly beginning: string;

  constructor(private readonly install: Install) {
    this.wholeRecord = `crypto.sessions.${install.userId}`;
    this.beginning = `${this.wholeRecord}/`;
  }

  async load() {
    this.sessions = new Map();
    if (this.isCleared) return;
    const { records } = this.install;
    const whole = await records.loadSecure<Record<string, SessionRecord>>(this.wholeRecord);
    for (const [key, record] of Object.entries(whole ?? {})) this.set(key, record);
    const load = async (name: string) => [this.keyOf(name), await records.loadSecure<SessionRecord>(name)] as const;
    for (const [key, record] of await Promise.all((await this.storedNames()).map(load))) {
      if (record) this.sessions.set(key, record);
    }
    if (!whole) return;
    await this.save();
    await records.removeSecure(this.wholeRecord);
  }

  async clear() {
    for (const held of [this.sessions, this.failures, this.healedAt, this.filing]) held.clear();
    this.isCleared = true;
    for (const name of await this.storedNames()) this.changed.add(this.keyOf(name));
    await Promise.all([this.save(), this.install.records.removeSecure(this.wholeRecord)]);
  }

  /** Stores every change so far. What could not be stored is part of the next call. */
  readonly save = sharedWrite(async () => {
    const keys = [...this.changed];
    this.changed.clear();
    const written = await Promise.allSettled(keys.map((key) => this.write(key)));
    const failed = written.flatMap((result, at) =>
      result.status === 'rejected' ? [{ ...result, key: keys[at] }] : [],
    );
    for (const { key = '' } of failed) this.changed.add(key);
    if (failed[0]) throw failed[0].reason;
  });

  private write(key: string) {
    const { records } = this.install;
    const name = this.beginning + encodeURIComponent(key);
    const record = this.sessions.get(key);
    return record ? records.saveSecure(name, record) : records.removeSecure(name);
  }

  private storedNames() {
    return this.install.records.secureNames(this.beginning);
  }

  private keyOf(name: string) {
    return decodeURIComponent(name.slice(this.beginning.length));
  }

  private set(key: string, record: SessionRecord) {
    this.sessions.set(key, record);
    this.changed.add(key);
  }

  private remove(key: string) {
    this.sessions.delete(key);
    this.changed.add(key);
  }

  get(address: PeerAddress): SessionRecord | undefined {
    return this.sessions.get(address.key);
  }

  all(): [address: string, SessionRecord][] {
    return [...this.sessions];
  }

  /** The signing keys of the sessions held with a peer. */
  signersOf(peer: string) {
    const held = this.all().filter(([key]) => isAddressOf(key, peer));
    return { keys: held.map(([, { s }]) => s.peerIdSignPub), accountKey: this.sessions.get(peer)?.s.peerIdSignPub };
  }

  knowsHandshake(address: PeerAddress, { ek }: HandshakeHeader): boolean {
    return readableSessions(this.get(address)).some((session) => session.ek === ek);
  }

  /**
   * Whether the message or its handshake has come before from another device of its sender. Devices do not sign their names:
   * under a new one, an old message without a one-time key would open again.
   */
  isKnownElsewhere(address: PeerAddress, message: CipherMessage): boolean {
    const others = this.all().filter(([key]) => key !== address.key && isAddressOf(key, message.from));
    const isSame = ({ ek }: ChainSession) => ek !== undefined && ek === message.x3dh?.ek;
    return others.some(([, record]) => wasOpened(record, message) || readableSessions(record).some(isSame));
  }

  begin(address: PeerAddress, { session, header }: Initiated): SessionRecord {
    const unanswered = { s: session, outHeader: header, established: false, headerSent: false };
    const record = { ...unanswered, mints: 1, lastMintAt: this.install.clock.now() };
    this.set(address.key, record);
    return record;
  }

  /** Puts another handshake in the place of one that got no answer. */
  remint(address: PeerAddress, record: SessionRecord, { session, header }: Initiated): SessionRecord {
    this.changed.add(address.key);
    return Object.assign(record, {
      ...sessionsBefore(readableSessions(record)),
      s: session,
      outHeader: header,
      headerSent: false,
      remintRequested: false,
      mints: (record.mints ?? 1) + 1,
      lastMintAt: this.install.clock.now(),
    });
  }

  requestRemint(address: PeerAddress) {
    const record = this.get(address);
    if (record) record.remintRequested = true;
  }

  /** Begins anew where messages could not be opened. What is on its way under the session before is still read. */
  heal(address: PeerAddress, { session, header }: Initiated): SessionRecord {
    const held = this.get(address);
    const record = {
      s: session,
      outHeader: header,
      established: false,
      isNews: true,
      lastMintAt: this.install.clock.now(),
      ...sessionsBefore(readableSessions(held)),
      opened: held?.opened,
      forgottenUntil: held?.forgottenUntil,
    };
    this.set(address.key, record);
    return record;
  }

  /** Counts a message that could not be opened. Gives whether the address may be healed now. */
  noteFailure(address: PeerAddress, isForced: boolean): boolean {
    const failures = (this.failures.get(address.key) ?? 0) + 1;
    this.failures.set(address.key, failures);
    const now = this.install.clock.now();
    if ((!isForced && failures < 2) || Math.abs(now - (this.healedAt.get(address.key) ?? 0)) < HEAL_PAUSE_MS)
      return false;
    this.healedAt.set(address.key, now);
    return true;
  }

  drop(address: PeerAddress) {
    this.remove(address.key);
  }

  /** Forgets all sessions with a peer. */
  async deletePeer(peer: string) {
    for (const [key] of this.all()) if (isAddressOf(key, peer)) this.remove(key);
    for (const held of [this.failures, this.healedAt]) {
      for (const key of [...held.keys()]) if (isAddressOf(key, peer)) held.delete(key);
    }
    await this.save().catch(ignoreFailure);
  }

  /** Synchronous, so that two messages never use the same key. */
  encrypt(address: PeerAddress, record: SessionRecord, device: string | undefined, text: string, cipher: CipherTag) {
    const { userId, deviceId } = this.install;
    this.changed.add(address.key);
    const header = record.established ? undefined : record.outHeader;
    const message = encrypt(record.s, userId, text, header, cipher);
    if (!record.established) record.headerSent = true;
    return JSON.stringify({
      ...message,
      ...(device && { fromDevice: deviceId }),
      ...(deviceId && { srcDevice: deviceId }),
    });
  }

  wasOpened(address: PeerAddress, message: CipherMessage): boolean {
    return wasOpened(this.get(address), message);
  }

  isOldRepeat(address: PeerAddress, message: CipherMessage, sentAt?: number): boolean {
    return isOldRepeat(this.get(address), message, sentAt);
  }

  /** Opens a message, and writes from now on with the session that it came with. */
  open(
    address: PeerAddress,
    message: CipherMessage,
    sentAt: number | undefined,
    answer: (header: HandshakeHeader) => ChainSession,
  ) {
    const before = this.get(address);
    const opened = openOrAnswer(before, message, answer);
    const record = settled(before, opened, message, address.own < address.peer, sentAt);
    this.failures.delete(address.key);
    this.set(address.key, record);
    if (!before) this.makeRoom(message.from);
    return {
      ...this.hold(address, opened, message),
      hadSession: before !== undefined,
    };
  }

  /**
   * Opens a message that was opened before. It gives its text only if the app ended before that was stored; undefined
   * while the chats are storing it.
   */
  openAgain(address: PeerAddress, message: CipherMessage): Held | undefined {
    const holders = readableSessions(this.get(address)).filter(({ skipped }) => skipped[message.n]);
    if (holders.some(({ skipped }) => this.filing.has(skipped[message.n] ?? ''))) return undefined;
    return this.hold(address, openWith(holders, message), message);
  }

  /**
   * Keeps the message key until the text is stored: if the app ends before that, the relay delivers the message again
   * and it must still open.
   */
  private hold(address: PeerAddress, opened: Opened, { n }: CipherMessage): Held {
    const { skipped } = opened.session;
    const key = skipped[n] ?? '';
    this.filing.add(key);
    const release = async () => {
      this.filing.delete(key);
      delete skipped[n];
      this.changed.add(address.key);
      // A failed write is repeated with the next change.
      await this.save().catch(ignoreFailure);
    };
    return { ...opened, release };
  }

  private makeRoom(user: string) {
    const held = [...this.sessions.keys()].filter((key) => isAddressOf(key, user));
    for (const oldest of held.slice(0, -MOST_ADDRESSES)) this.remove(oldest);
  }
}
