// Messages out of order, as in the Double Ratchet algorithm: the keys of skipped messages are kept until these arrive,
// within the limits below.

import { bytesToHex, hexToBytes } from '#/platform/crypto';
import type { ChainStep } from './derive';

/** The most message keys that one received message may skip over. */
export const MAX_SKIP = 400;
/** The most keys of messages still missing that a chain keeps; the oldest go first. */
const MAX_KEPT = 2000;

/** The receiving half of a chain, as a session and a group key store it. */
interface ReceivingEnd {
  chainKey: string;
  recvN: number;
  skipped: Record<string, string>;
}

/** The key of one message, and where the chain stands once it is used. */
interface ReachedKey {
  mk: Uint8Array;
  chainKey: string;
  recvN: number;
  /** Keys of the messages that were skipped over to get here. */
  passed: [n: number, mk: string][];
}

/** Changes nothing, so that a message which then turns out to be forged costs nothing. */
export function reachKey(
  end: ReceivingEnd,
  n: number,
  step: (chainKey: string) => ChainStep,
  area: string,
): ReachedKey {
  if (!Number.isSafeInteger(n) || n < 0) throw new TypeError(`${area} malformed message number`);
  const { recvN } = end;
  const kept = end.skipped[n];
  if (kept) return { mk: hexToBytes(kept), chainKey: end.chainKey, recvN, passed: [] };
  if (n < recvN) throw new Error(`${area} message key already used or too old`);
  if (n - recvN > MAX_SKIP) throw new Error(`${area} too many skipped messages`);

  const passed: ReachedKey['passed'] = [];
  let { mk, next } = step(end.chainKey);
  for (let at = recvN; at < n; at += 1) {
    passed.push([at, bytesToHex(mk)]);
    ({ mk, next } = step(next));
  }
  return { mk, chainKey: next, recvN: n + 1, passed };
}

/**
 * Keeps the keys of the messages that were passed on the way to message n. Its own key goes, unless the message may
 * have to be opened once more.
 */
export function keepSkipped(
  skipped: Record<string, string>,
  n: number,
  { mk, passed }: Pick<ReachedKey, 'mk' | 'passed'>,
  keepOwn = false,
) {
  delete skipped[n];
  const kept = keepOwn ? [...passed, [n, bytesToHex(mk)] as const] : passed;
  if (kept.length === 0) return;
  for (const [at, key] of kept) skipped[at] = key;
  // Whole numbers come out of an object in ascending order.
  for (const oldest of Object.keys(skipped).slice(0, -MAX_KEPT)) delete skipped[oldest];
}
