import type { DeviceFindings } from './crypto/manager/deviceFindings';
import { type Deliveries, type Delivery, type OwnMessage, ownMessage } from './deliveries';
import { isToRepeat } from './deliveryState';
import type { createReceipts } from './receipts';
import type { MessengerAuth } from './session';

/** Time for the old connection to end, which may confirm what left through it. */
const FIRST_PAUSE_MS = 1000;
const LONGEST_PAUSE_MS = 60_000;
/** Texts that are repeated together, with the same device lists. */
const REPEATED_TOGETHER = 20;
/** The most that is repeated before some of it is confirmed: a connection that keeps breaking would lose it all again. */
const MOST_UNDER_WAY = 100;

interface RepeatingOptions {
  deliveries: Deliveries;
  receipts: ReturnType<typeof createReceipts>;
  relay: MessengerAuth['actions'];
  /** Gives whether the receiver was reached. */
  sendText(ref: number, item: Delivery & { envelope: string }, findings: DeviceFindings): Promise<boolean>;
  resendFile(file: OwnMessage): Promise<void>;
}

/** Sends again what was lost. */
export function createRepeating({ deliveries, receipts, relay, sendText, resendFile }: RepeatingOptions) {
  let isRepeating = false;
  /** Another round was due during the present one. */
  let isDue = false;
  let isClosed = false;
  /** The texts that are being repeated and have not left yet, by number, with their receivers. */
  const notYetLeft = new Map<number, string>();
  let next: { timer: ReturnType<typeof setTimeout>; pause: number } | undefined;

  const hasRoom = () => deliveries.underWay().length < MOST_UNDER_WAY;
  const canGoOn = () => relay.relayIsOnline() && hasRoom();

  /** Gives whether the item is on its way again, or needs to go no more. */
  async function repeat(ref: number, item: Delivery, findings: DeviceFindings): Promise<boolean> {
    const { envelope } = item;
    if (envelope !== undefined) return sendText(ref, { ...item, envelope }, findings);
    deliveries.apply(ref, { t: 'begin' });
    await resendFile(ownMessage(item));
    // The file is gone meanwhile.
    if (deliveries.stateOf(ref).phase === 'begun') deliveries.remove(ref);
    return true;
  }

  /**
   * Tries again with growing pauses as long as there is a connection: the back end may not answer for a while although
   * the relay does.
   */
  async function repeatLost(pause: number) {
    isDue = isRepeating;
    if (isRepeating || isClosed || !relay.relayIsOnline()) return;
    // The way in which a connection ends tells what has arrived. Receipts alone may not: some people send none.
    if (!hasRoom()) return relay.relayRenew();
    isRepeating = true;
    let hasFailed = false;
    /** Gives whether later texts for the same person may follow. */
    const repeatOne = async ([ref, item]: [number, Delivery], findings: DeviceFindings) => {
      // A receipt may have come since the round began.
      if (!isToRepeat(deliveries.stateOf(ref)) || isClosed) return true;
      if (await repeat(ref, item, findings).catch(() => false)) return true;
      deliveries.apply(ref, { t: 'failed' });
      const isLeft = deliveries.get(ref) !== undefined;
      hasFailed ||= isLeft;
      return !isLeft;
    };
    /** By person: whether more may follow. Who could not be reached waits for the next round. */
    const last = new Map<string, Promise<boolean>>();
    /** One after the other for each person, so that they arrive in the order in which they were written. */
    const repeatTexts = async (texts: [number, Delivery][], findings: DeviceFindings) => {
      for (const [ref, { to }] of texts) notYetLeft.set(ref, to);
      for (const text of texts) {
        const { to } = text[1];
        const before = last.get(to) ?? Promise.resolve(true);
        const repeated = before.then((mayFollow) => mayFollow && repeatOne(text, findings));
        last.set(
          to,
          repeated.finally(() => notYetLeft.delete(text[0])),
        );
      }
      await Promise.all(last.values());
    };
    receipts.joinLost();
    const lost = deliveries.toRepeat();
    const texts = lost.filter(([, { envelope }]) => envelope !== undefined);
    for (let at = 0; at < texts.length && canGoOn(); at += REPEATED_TOGETHER) {
      await repeatTexts(texts.slice(at, at + REPEATED_TOGETHER), {});
    }
    // One at a time: each may take megabytes.
    for (const file of lost.filter((item) => !texts.includes(item))) {
      const { to, options } = file[1];
      if (!canGoOn() || (await last.get(to)) === false) continue;
      const wasReached = await repeatOne(file, {});
      // Outside groups a damaged file fails each time, although its receiver can be reached: it keeps no other back.
      if (!wasReached && options.gid) last.set(to, Promise.resolve(false));
    }
    isRepeating = false;
    // A connection that broke meanwhile may have taken along what had just gone again.
    if (isDue || !hasRoom() || (deliveries.toRepeat().length > 0 && !hasFailed)) soon();
    else if (hasFailed) soon(Math.min(2 * pause, LONGEST_PAUSE_MS));
  }

  /** Leaves a round that is due sooner as it is: frequent calls would otherwise postpone it for ever. */
  function soon(pause = FIRST_PAUSE_MS) {
    if (isClosed || (next && next.pause <= pause)) return;
    clearTimeout(next?.timer);
    const timer = setTimeout(() => {
      next = undefined;
      repeatLost(pause);
    }, pause);
    next = { timer, pause };
  }

  function stop() {
    clearTimeout(next?.timer);
    next = undefined;
  }

  return {
    soon,
    /** The old connection needs its time to end. */
    onReconnected() {
      stop();
      soon();
    },
    notYetLeft: (user: string) => [...notYetLeft].flatMap(([ref, to]) => (to === user ? ref : [])),
    close() {
      isClosed = true;
      stop();
    },
  };
}
