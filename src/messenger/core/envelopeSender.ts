import type { CryptoManager } from './crypto/cryptoManager';
import { receiptEnvelope } from './envelope';
import { parseEnvelope } from './envelopeParser';
import { KeptList } from './keptList';
import type { AccountRecords } from './recordStore';
import type { RelaySendOptions } from './relay';
import type { MessengerAuth } from './session';

/** Time for the old connection to end, which may confirm what left through it. */
const repeatPause = 1000;
const longestPause = 60000;
const mostUnconfirmed = 1000;
/** Texts that are repeated together, with the same device lists. */
const repeatedTogether = 20;
/** The most that is repeated before some of it is confirmed: a connection that keeps breaking would lose it all again. */
const mostUnderWay = 100;
/** A large photo may take longer on a slow line. If the line is dead, the texts behind the photo wait as long. */
const longestSilence = 180_000;

interface SendOptions extends RelaySendOptions {
  /** How long the envelope is of use, in milliseconds: 0 for now or never. Without it, it is sent until it arrives. */
  life?: number;
  /** Part of a file, which is sent again as a whole. */
  isPart?: boolean;
}

export interface Sent {
  /** At least one device of the receiver gets the envelope. */
  reached: boolean;
  /** No device of the receiver was left out. */
  complete: boolean;
}

/** A text or file of a thread, on its way to one receiver. */
interface OwnMessage {
  to: string;
  id: string;
  groupId?: string;
}

/** What has left, or still has to, without a sign that the relay has it. */
interface Unconfirmed {
  to: string;
  /** Missing for a file. */
  envelope?: string;
  ownCopy?: string;
  options: RelaySendOptions;
}

interface Progress {
  /** Frames that wait for a connection. */
  waiting: number;
  /** Frames sent between these times may not have arrived. */
  from: number;
  until: number;
  isLost: boolean;
}

const ownMessage = ({ to, options: { id = '', gid } }: Unconfirmed): OwnMessage => ({
  to,
  id,
  ...(gid && { groupId: gid }),
});

const nothingLeft = { from: Number.POSITIVE_INFINITY, until: 0, isLost: false };

interface EnvelopeSenderOptions {
  manager(): CryptoManager | undefined;
  relay: MessengerAuth['actions'];
  records: AccountRecords;
  userId: string;
  /** Sends a file once more to somebody whom it may not have reached. */
  resendFile(file: OwnMessage): Promise<void>;
  /** A message that may not have arrived will not be repeated, because too many newer ones wait. */
  onGivenUp(message: OwnMessage): void;
  /** Without any sign of the relay for this long after something left, the connection is put to the test. */
  silenceLimit?: number;
}

export type EnvelopeSender = ReturnType<typeof createEnvelopeSender>;

/**
 * Encrypts envelopes and hands them to the relay. The relay confirms nothing, and a connection may be dead without
 * knowing it. So what has left is remembered until the relay was heard later, or its receipt has come; after a
 * reconnection or a restart the rest is sent again. Receivers know by its id what they have already.
 */
export function createEnvelopeSender(options: EnvelopeSenderOptions) {
  const { manager, relay, records, userId, resendFile, onGivenUp, silenceLimit = 20000 } = options;
  const unconfirmed = new KeptList<Unconfirmed>(records, `relay.unconfirmed.${userId}/`);
  const progress = new Map<number, Progress>();
  let isRepeating = false;
  let isClosed = false;
  let repeatTimer: ReturnType<typeof setTimeout> | undefined;
  let silenceTimer: ReturnType<typeof setTimeout> | undefined;

  const progressOf = (ref: number): Progress => {
    const held = progress.get(ref) ?? { waiting: 0, ...nothingLeft };
    progress.set(ref, held);
    return held;
  };

  function confirm(ref: number) {
    progress.delete(ref);
    unconfirmed.delete(ref);
  }

  function note(item: Unconfirmed): number {
    const { to, options } = item;
    const isSame = (held: Unconfirmed) => held.to === to && held.options.id === options.id;
    const [before, held] = (options.id !== undefined && unconfirmed.entries().find(([, one]) => isSame(one))) || [];
    // A message that is sent again takes the place of its earlier self.
    if (before !== undefined) confirm(before);
    const ref = unconfirmed.add({ ...item, ownCopy: item.ownCopy ?? held?.ownCopy });
    if (unconfirmed.size > mostUnconfirmed) giveUpOldest();
    return ref;
  }

  function giveUpOldest() {
    if (!unconfirmed.first) return;
    const [ref, item] = unconfirmed.first;
    confirm(ref);
    if (item.options.id !== undefined) onGivenUp(ownMessage(item));
  }

  /** All parts of a file for one receiver are one item. */
  function noteFile(to: string, options: RelaySendOptions): number {
    const held = unconfirmed
      .entries()
      .find(([, item]) => !item.envelope && item.to === to && item.options.id === options.id);
    return held?.[0] ?? note({ to, options: { id: options.id, gid: options.gid } });
  }

  function noteLeft(state: Progress) {
    const now = Date.now();
    state.from = Math.min(state.from, now);
    state.until = now;
    silenceTimer ??= setTimeout(breakSilence, silenceLimit);
  }

  /** A connection that is alive ends properly and so confirms what left; one that is dead makes way for another. */
  function breakSilence() {
    silenceTimer = undefined;
    const left = [...progress.values()].filter(({ isLost, until }) => !isLost && until > 0);
    // Without a connection, the next one repeats what was lost.
    if (left.length === 0 || isClosed || !relay.relayIsOnline()) return;
    const oldest = Math.min(...left.map(({ until }) => until));
    const due = Math.max(relay.relayCarriedBy(), oldest + silenceLimit);
    const rest = Math.min(due, oldest + longestSilence) - Date.now();
    if (rest <= 0) relay.relayRenew();
    else silenceTimer = setTimeout(breakSilence, rest);
  }

  async function hand(
    ref: number | undefined,
    { to, envelope, ownCopy, options }: Unconfirmed & { envelope: string; options: SendOptions },
    context?: object,
  ): Promise<Sent> {
    const { isPart, ...relayOptions } = options;
    const encryption = manager();
    if (!encryption) return { reached: false, complete: false };
    const { frames, isComplete } = await encryption.encryptToDevices(to, envelope, ownCopy, context);
    // A receipt may have come meanwhile.
    const state = ref === undefined || !unconfirmed.get(ref) ? undefined : progressOf(ref);
    if (state && !isPart) Object.assign(state, nothingLeft);
    for (const { ciphertext, toDevice, ...frame } of frames) {
      const notify = frame.to === to && options.notify;
      const hasLeft = relay.relaySend(frame.to, ciphertext, { ...relayOptions, notify, toDevice, ref });
      if (!state) continue;
      if (hasLeft) noteLeft(state);
      else state.waiting += 1;
    }
    const reached = frames.some((frame) => frame.to === to);
    return { reached, complete: reached && isComplete };
  }

  /** Gives whether the item is on its way again, or needs to go no more. */
  async function repeat(ref: number, item: Unconfirmed, context: object): Promise<boolean> {
    const { envelope } = item;
    if (envelope !== undefined) return (await hand(ref, { ...item, envelope }, context)).reached;
    const state = Object.assign(progressOf(ref), nothingLeft);
    await resendFile(ownMessage(item));
    // The file is gone meanwhile.
    if (state.until === 0 && state.waiting === 0) confirm(ref);
    return true;
  }

  const lostItems = () => unconfirmed.entries().filter(([ref]) => progress.get(ref)?.isLost);

  /** What several lost receipts tell one person goes in a single one. */
  function joinLostReceipts() {
    const joined = new Map<string, { to: string; kind: 'd' | 'r'; refs: number[]; ids: string[] }>();
    for (const [ref, { to, envelope, options }] of lostItems()) {
      const receipt = options.id === undefined && envelope ? parseEnvelope(envelope) : undefined;
      if (receipt?.k !== 'r') continue;
      const { kind, ids } = receipt;
      const held = joined.get(`${kind} ${to}`) ?? { to, kind, refs: [], ids: [] };
      joined.set(`${kind} ${to}`, { ...held, refs: [...held.refs, ref], ids: [...held.ids, ...ids] });
    }
    for (const { to, kind, refs, ids } of joined.values()) {
      if (refs.length < 2) continue;
      const ref = note({ to, envelope: receiptEnvelope(kind, ids), options: {} });
      progressOf(ref).isLost = true;
      for (const one of refs) confirm(one);
    }
  }

  function hasRoom() {
    const underWay = [...progress.values()].filter(({ isLost, until }) => !isLost && until > 0);
    return underWay.length < mostUnderWay;
  }

  /**
   * Tries with growing pauses for some minutes, and then again after the next reconnection. Without a connection it
   * stops: few frames can wait for one, and each that is dropped leaves a gap in the numbers of its session.
   */
  async function repeatLost(pause: number) {
    if (isRepeating || isClosed || !relay.relayIsOnline()) return;
    // The way in which a connection ends tells what has arrived. Receipts alone may not: some people send none.
    if (!hasRoom()) return relay.relayRenew();
    isRepeating = true;
    let hasFailed = false;
    const repeatOne = async ([ref, item]: [number, Unconfirmed], context: object) => {
      // A receipt may have come since the round began.
      if (!progress.get(ref)?.isLost || isClosed) return;
      if (await repeat(ref, item, context).catch(() => false)) return;
      const state = progress.get(ref);
      if (!state) return;
      state.isLost = true;
      hasFailed = true;
    };
    const canGoOn = () => relay.relayIsOnline() && hasRoom();
    joinLostReceipts();
    const lost = lostItems();
    const texts = lost.filter(([, { envelope }]) => envelope !== undefined);
    for (let at = 0; at < texts.length && canGoOn(); at += repeatedTogether) {
      const context = {};
      await Promise.all(texts.slice(at, at + repeatedTogether).map((text) => repeatOne(text, context)));
    }
    // One at a time: each may take megabytes.
    for (const file of lost.filter((item) => !texts.includes(item))) {
      if (canGoOn()) await repeatOne(file, {});
    }
    isRepeating = false;
    // A connection that broke meanwhile may have taken along what had just gone again.
    if (!hasRoom() || (lostItems().length > 0 && !hasFailed)) repeatSoon();
    else if (hasFailed && pause < longestPause) repeatSoon(2 * pause);
  }

  function repeatSoon(pause = repeatPause) {
    clearTimeout(repeatTimer);
    if (!isClosed) repeatTimer = setTimeout(() => repeatLost(pause), pause);
  }

  const stops = [
    relay.subscribeTaken(({ from, until }) => {
      for (const [ref, state] of progress) {
        if (state.from < from || state.from > until) continue;
        if (state.until > until) state.from = until;
        else if (state.waiting === 0) confirm(ref);
        else state.from = Number.POSITIVE_INFINITY;
      }
    }),
    relay.subscribeWaited(({ ref, hasLeft }) => {
      const state = progress.get(ref);
      if (!state) return;
      state.waiting -= 1;
      if (hasLeft) noteLeft(state);
      else state.isLost = true;
    }),
    relay.subscribeOnline(() => {
      // What left through an earlier connection; its end may still confirm it.
      for (const state of progress.values()) if (state.until > 0) state.isLost = true;
      repeatSoon();
    }),
  ];

  const loaded = unconfirmed.load().then(() => {
    for (const [ref] of unconfirmed.entries()) {
      if (progress.has(ref)) continue;
      const state = progressOf(ref);
      state.waiting = relay.relayWaiting(ref);
      state.isLost = state.waiting === 0;
    }
    repeatSoon();
  });

  return {
    /** Device lists that were read for the context are not read again. */
    async encryptAndRelay(
      to: string,
      envelope: string,
      options: SendOptions = {},
      ownCopy?: string,
      context?: object,
    ): Promise<Sent> {
      const { life, isPart, ...kept } = options;
      if (life !== undefined) return hand(undefined, { to, envelope, ownCopy, options }, context);
      const ref = isPart ? noteFile(to, kept) : note({ to, envelope, ownCopy, options: kept });
      try {
        const sent = await hand(ref, { to, envelope, ownCopy, options }, context);
        // The message reads "sent" from here on, so what is needed to send it again must be stored first.
        await unconfirmed.stored(ref);
        if (!sent.reached && !isPart) confirm(ref);
        return sent;
      } catch (error) {
        if (!isPart) confirm(ref);
        throw error;
      }
    },

    /** For receivers who could not be reached now, while others were: the envelope, or the file, follows when it can. */
    sendLater(to: string, envelope: string | undefined, options: RelaySendOptions, ownCopy?: string) {
      const ref = envelope === undefined ? noteFile(to, options) : note({ to, envelope, ownCopy, options });
      progressOf(ref).isLost = true;
      repeatSoon();
    },

    /** What has a receipt has arrived. */
    noteReceipts(peer: string, ids: string[]) {
      const arrived = new Set<string | undefined>(ids);
      for (const [ref, { to, options }] of unconfirmed.entries()) {
        if (to === peer && arrived.has(options.id)) confirm(ref);
      }
    },

    async clear() {
      progress.clear();
      await unconfirmed.clear();
    },

    loaded,

    close() {
      isClosed = true;
      clearTimeout(repeatTimer);
      clearTimeout(silenceTimer);
      for (const stop of stops) stop();
      records.close();
    },
  };
}
