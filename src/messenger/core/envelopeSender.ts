import { wait } from '#/base/wait';
import type { CryptoManager } from './crypto/cryptoManager';
import type { DeviceFindings } from './crypto/manager/deviceFindings';
import type { OutboundFrame } from './crypto/manager/encryptor';
import { createDeliveries, type Delivery, type OwnMessage, ownMessage } from './deliveries';
import { isToRepeat } from './deliveryState';
import { createReceipts } from './receipts';
import type { AccountRecords } from './recordStore';
import type { RelaySendOptions } from './relay';
import { createRepeating } from './repeating';
import type { MessengerAuth } from './session';

/** A large photo may take longer on a slow line. If the line is dead, the texts behind the photo wait as long. */
const LONGEST_SILENCE_MS = 180_000;

interface SendOptions extends RelaySendOptions {
  /** How long the envelope is of use, in milliseconds: 0 for now or never. Without it, it is sent until it arrives. */
  life?: number;
  /** Part of a file, which is sent again as a whole. */
  isPart?: boolean;
  /** The envelope leaves when this has settled. If the app ends before, it leaves with the next start. */
  after?: Promise<unknown>;
}

export interface Sent {
  /** At least one device of the receiver gets the envelope, now or once there is a connection. */
  reached: boolean;
  /** No device of the receiver was left out. */
  complete: boolean;
}

interface EnvelopeSenderOptions {
  manager(): CryptoManager | undefined;
  relay: MessengerAuth['actions'];
  records: AccountRecords;
  userId: string;
  /** Sends a file once more to somebody whom it may not have reached. */
  resendFile(file: OwnMessage): Promise<void>;
  /** Whether a message that waits since an earlier run is still on this phone. */
  isWanted(message: OwnMessage): boolean;
  /** A message that may not have arrived will not be repeated, because too many newer ones wait. */
  onGivenUp(message: OwnMessage): void;
  /** Without any sign of the relay for this long after something left, the connection is put to the test. */
  silenceLimit?: number;
}

type TextDelivery = Delivery & { envelope: string };

/** Nothing is left to do now. */
const done: Sent = { reached: true, complete: true };
const nobody: Sent = { reached: false, complete: false };

export type EnvelopeSender = ReturnType<typeof createEnvelopeSender>;

/**
 * Encrypts envelopes and hands them to the relay. The relay confirms nothing, and a connection may be dead without
 * knowing it. So what has left is remembered until the relay was heard later, or its receipt has come; after a
 * reconnection or a restart the rest is sent again. Receivers know by its id what they have already.
 */
export function createEnvelopeSender(options: EnvelopeSenderOptions) {
  const { manager, relay, records, userId, resendFile, isWanted, onGivenUp, silenceLimit = 20000 } = options;
  const deliveries = createDeliveries({ records, userId, onGivenUp });
  const receipts = createReceipts(deliveries);
  const repeating = createRepeating({
    deliveries,
    receipts,
    relay,
    resendFile,
    sendText: async (ref, item, findings) => (await deliver(ref, item, findings)).reached,
  });
  let isClosed = false;
  let silenceTimer: ReturnType<typeof setTimeout> | undefined;

  function awaitSign() {
    silenceTimer ??= setTimeout(breakSilence, silenceLimit);
  }

  /** Reconnects. A connection that is alive ends properly, which confirms what left; a dead one is replaced. */
  function breakSilence() {
    silenceTimer = undefined;
    const left = deliveries.underWay();
    // Without a connection, the next one repeats what was lost.
    if (left.length === 0 || isClosed || !relay.relayIsOnline()) return;
    const oldest = Math.min(...left);
    const due = Math.max(relay.relayCarriedBy(), oldest + silenceLimit);
    const rest = Math.min(due, oldest + LONGEST_SILENCE_MS) - Date.now();
    // More than the longest silence is left only where the phone's clock was set back.
    if (rest <= 0 || rest > LONGEST_SILENCE_MS) relay.relayRenew();
    else silenceTimer = setTimeout(breakSilence, rest);
  }

  /** Gives whether the frame has left. Without a connection the relay client keeps it for `life` milliseconds. */
  function sendFrame({ to, toDevice, ciphertext }: OutboundFrame, { to: receiver, options }: Delivery, life: number) {
    const notify = to === receiver && options.notify;
    return relay.relaySend(to, ciphertext, { ...options, life, notify, toDevice });
  }

  /** For what is of use only for `life` milliseconds: it may get lost. */
  async function sendOnce(item: TextDelivery, life: number, findings?: DeviceFindings): Promise<Sent> {
    const { to, envelope, ownCopy } = item;
    const encrypted = await manager()?.encryptToDevices(to, envelope, ownCopy, findings);
    if (!encrypted) return nobody;
    for (const frame of encrypted.frames) sendFrame(frame, item, life);
    const reached = encrypted.frames.some((frame) => frame.to === to);
    return { reached, complete: reached && encrypted.isComplete };
  }

  /** For what has to arrive. `ref` is its number among the deliveries; a file has one for all of its parts. */
  async function deliver(ref: number, item: TextDelivery, findings?: DeviceFindings, isPart = false): Promise<Sent> {
    const { to, envelope, ownCopy, options } = item;
    const encryption = manager();
    if (!encryption) return nobody;
    /** Whether it has arrived or was deleted, perhaps while device lists were read. */
    const isOver = () => !deliveries.get(ref);
    const isHeldUp = () => (isPart ? isWaiting(ref) : isBehindOthers(ref, to));
    if (isOver()) return done;
    // With a connection, the encryption first says whether the receiver can be reached at all.
    if (!relay.relayIsOnline() && isHeldUp()) return followLater(ref);
    const served = deliveries.get(ref)?.served;
    const hasBegun = deliveries.stateOf(ref).left !== undefined;
    const { frames, isComplete } = await encryption.encryptToDevices(to, envelope, ownCopy, findings, served);
    // A file may be larger than a connection can take.
    while (isPart && relay.relayIsRenewing()) await wait(50);
    // All earlier parts of a file may have arrived, so that nothing is known of it any more.
    if (isPart && hasBegun && isOver()) ref = deliveries.addFile(to, options);
    if (isOver()) return done;
    // Devices that have it already count, too.
    const reached = served !== undefined || frames.some((frame) => frame.to === to);
    // The connection may have changed, too, and the one before may have lost what was to arrive first.
    if (reached && (!relay.relayIsOnline() || isHeldUp())) return followLater(ref);
    if (!isPart) deliveries.apply(ref, { t: 'begin' });
    if (frames.length > 1) deliveries.change(ref, { isForSeveral: true });
    for (const frame of frames) {
      // The relay client must not keep it for later, too: it would overtake what an earlier connection has lost.
      let hasLeft = sendFrame(frame, item, 0);
      while (isPart && !hasLeft && relay.relayIsRenewing()) {
        await wait(50);
        if (isOver()) ref = deliveries.addFile(to, options);
        hasLeft = sendFrame(frame, item, 0);
      }
      deliveries.apply(ref, hasLeft ? { t: 'left', at: Date.now() } : { t: 'failed' });
      if (hasLeft) awaitSign();
      else repeating.soon();
    }
    if (reached && !isPart && frames.length === 0) deliveries.remove(ref);
    return { reached, complete: reached && isComplete };
  }

  /**
   * Texts, and the keys that open them, arrive in the order in which they were written: an envelope waits for those
   * before it that go again, but for receipts.
   */
  const isBehindOthers = (ref: number, to: string) =>
    [...repeating.notYetLeft(to), ...deliveries.inDoubt(to)].some((other) => other < ref && !receipts.isReceipt(other));

  /** One part has found no connection, so the whole file goes later. */
  const isWaiting = (ref: number) => !relay.relayIsOnline() && isToRepeat(deliveries.stateOf(ref));

  function followLater(ref: number): Sent {
    deliveries.apply(ref, { t: 'failed' });
    repeating.soon();
    return done;
  }

  const stops = [
    relay.subscribeTaken(({ from, until }) => deliveries.applyToAll({ t: 'taken', from, until })),
    relay.subscribeOnline(() => {
      deliveries.applyToAll({ t: 'reconnected' });
      repeating.onReconnected();
    }),
  ];
  const loaded = deliveries.load().then(() => {
    for (const [ref, item] of deliveries.entries()) {
      if (item.options.id !== undefined && !isWanted(ownMessage(item))) deliveries.remove(ref);
    }
    repeating.soon();
  });

  return {
    async encryptAndRelay(
      to: string,
      envelope: string,
      options: SendOptions = {},
      ownCopy?: string,
      findings?: DeviceFindings,
    ): Promise<Sent> {
      const { life, isPart, after, ...kept } = options;
      const item = { to, envelope, ownCopy, options: kept };
      if (life !== undefined) return sendOnce(item, life, findings);
      // What waits since an earlier run goes first.
      await loaded;
      const ref = isPart ? deliveries.addFile(to, kept) : deliveries.add(item);
      try {
        await after;
        const sent = await deliver(ref, item, findings, isPart);
        // The message reads "sent" from here on, so what is needed to send it again must be stored first.
        await deliveries.stored(ref);
        if (!sent.reached && !isPart) deliveries.remove(ref);
        return sent;
      } catch (error) {
        if (!isPart) deliveries.remove(ref);
        throw error;
      }
    },

    /** For receivers who could not be reached now, while others were: the envelope, or the file, follows when it can. */
    sendLater(to: string, envelope: string | undefined, options: RelaySendOptions, ownCopy?: string) {
      const isFile = envelope === undefined;
      const ref = isFile ? deliveries.addFile(to, options) : deliveries.add({ to, envelope, ownCopy, options });
      deliveries.apply(ref, { t: 'failed' });
      repeating.soon();
    },

    /** Messages that were deleted on this phone are not sent again. */
    forget(ids: ReadonlySet<string>) {
      for (const ref of deliveries.refsOf(ids)) deliveries.remove(ref);
    },

    noteReceipts: receipts.note,
    clear: deliveries.clear,

    close() {
      isClosed = true;
      repeating.close();
      clearTimeout(silenceTimer);
      for (const stop of stops) stop();
      records.close();
    },
  };
}
