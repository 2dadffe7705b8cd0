// Sender keys, as group messengers use them: each member encrypts once for the whole group with a chain of its own, and
// signs every message with Ed25519. The key itself reaches the members through their one-to-one sessions.

import {
  bytesToHex,
  bytesToUtf8,
  ed25519KeyPair,
  ed25519Sign,
  ed25519Verify,
  hexToBytes,
  randomBytes,
  utf8ToBytes,
  xchacha20poly1305Open,
  xchacha20poly1305Seal,
} from '#/platform/crypto';
import type { GroupCiphertext, ReceivingChain, SenderKeyDistribution } from '../envelope';
import { chainStepper, joinBytes } from './derive';
import { keepSkipped, MAX_SKIP, reachKey } from './receivingKeys';

/** An own key of one group: a chain for the messages and a pair that signs them. */
export interface SenderKey {
  keyId: string;
  chainKey: string;
  n: number;
  signPriv: string;
  signPub: string;
  /** The members who were given this key; absent in older records, whose keys count as given to everybody. */
  handed?: string[];
}

const step = chainStepper('Kestrava-Messages-Group-v1');

export function newSenderKey(): SenderKey {
  const { secretKey, publicKey } = ed25519KeyPair();
  return {
    keyId: bytesToHex(randomBytes(8)),
    chainKey: bytesToHex(randomBytes(32)),
    n: 0,
    signPriv: bytesToHex(secretKey),
    signPub: bytesToHex(publicKey),
    handed: [],
  };
}

/** What members need to follow the key from here on: earlier messages stay closed to them. */
export const distributionFor = ({ keyId, chainKey, n, signPub }: SenderKey): SenderKeyDistribution => ({
  keyId,
  chainKey,
  n,
  signPub,
});

export const acceptDistribution = ({ keyId, chainKey, n, signPub }: SenderKeyDistribution): ReceivingChain => ({
  keyId,
  chainKey,
  recvN: n,
  signPub,
  skipped: {},
  start: n,
});

/** A chain that was handed over a second time, for an earlier message, gives the keys from there on as well. */
export function reachBack(held: ReceivingChain, { chainKey, recvN, signPub }: ReceivingChain) {
  const { start, skipped } = held;
  if (start === undefined || recvN >= start || start - recvN > MAX_SKIP || signPub !== held.signPub) return;
  const last = start - 1;
  keepSkipped(skipped, last, reachKey({ chainKey, recvN, skipped: {} }, last, step, '[group]'), true);
  held.start = recvN;
}

const signedBytes = ({ g, from, kid, n }: Omit<GroupCiphertext, 'sig'>, nonce: Uint8Array, sealed: Uint8Array) =>
  joinBytes(utf8ToBytes(`${g}|${from}|${kid}|${n}|`), nonce, sealed);

export function senderEncrypt(key: SenderKey, group: string, from: string, text: string): GroupCiphertext {
  const { mk, next } = step(key.chainKey);
  const n = key.n;
  key.chainKey = next;
  key.n = n + 1;

  const nonce = randomBytes(24);
  const sealed = xchacha20poly1305Seal(mk, nonce, utf8ToBytes(text));
  const message = { g: group, from, kid: key.keyId, n, nonce: bytesToHex(nonce), ct: bytesToHex(sealed) };
  const sig = ed25519Sign(signedBytes(message, nonce, sealed), hexToBytes(key.signPriv));
  return { ...message, sig: bytesToHex(sig) };
}

/** With `keepKey` the message can be opened again. */
export function senderDecrypt(chain: ReceivingChain, message: GroupCiphertext, keepKey = false): string {
  if (message.kid !== chain.keyId) throw new Error('[group] keyId mismatch (rotated sender key)');
  const nonce = hexToBytes(message.nonce);
  const sealed = hexToBytes(message.ct);
  if (!ed25519Verify(hexToBytes(message.sig), signedBytes(message, nonce, sealed), hexToBytes(chain.signPub))) {
    throw new Error('[group] bad signature');
  }
  const reached = reachKey(chain, message.n, step, '[group]');
  // Its sender signed this message, so its key is used up whether or not it opens.
  chain.chainKey = reached.chainKey;
  chain.recvN = reached.recvN;
  keepSkipped(chain.skipped, message.n, reached, keepKey);
  return bytesToUtf8(xchacha20poly1305Open(reached.mk, nonce, sealed));
}
