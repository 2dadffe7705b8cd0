// The symmetric-key ratchet of the Double Ratchet algorithm (T. Perrin and M. Marlinspike, 2016), from which this
// differs as follows:
// - There is no Diffie-Hellman ratchet: each direction keeps its one chain until the next handshake.
// - Chain steps use HKDF-SHA256 with labels, not HMAC with constants.
// - A message is sealed with XChaCha20-Poly1305 under a random nonce and no associated data. Its number travels in the
//   clear; a wrong one leads to another key, with which nothing opens.

import {
  aes256gcmOpen,
  aes256gcmSeal,
  bytesToHex,
  bytesToUtf8,
  hexToBytes,
  randomBytes,
  utf8ToBytes,
  xchacha20poly1305Open,
  xchacha20poly1305Seal,
} from '#/platform/crypto';
import { chainStepper } from './derive';
import type { ChainSession, HandshakeHeader } from './handshake';
import { keepSkipped, reachKey } from './receivingKeys';

/** "x" is XChaCha20-Poly1305; "g" is AES-256-GCM, which other clients may send. */
export type CipherTag = 'x' | 'g';

/** What a relay frame carries as its ciphertext. */
export interface CipherMessage {
  v: 1;
  from: string;
  n: number;
  nonce: string;
  ct: string;
  c?: 'g';
  x3dh?: HandshakeHeader;
  fromDevice?: string;
  srcDevice?: string;
}

export const step = chainStepper('Kestrava-Messages-E2E-v1');

/** The chain moves on before anything is sealed, so that no message key is ever used twice. */
export function encrypt(
  session: ChainSession,
  from: string,
  text: string,
  x3dh?: HandshakeHeader,
  cipher: CipherTag = 'x',
): CipherMessage {
  const { mk, next } = step(session.sendCk);
  const n = session.sendN;
  session.sendCk = next;
  session.sendN = n + 1;

  const plain = utf8ToBytes(text);
  const nonce = randomBytes(cipher === 'g' ? 12 : 24);
  const sealed = cipher === 'g' ? aes256gcmSeal(mk, nonce, plain) : xchacha20poly1305Seal(mk, nonce, plain);
  return {
    v: 1,
    from,
    n,
    nonce: bytesToHex(nonce),
    ct: bytesToHex(sealed),
    ...(cipher === 'g' && { c: cipher }),
    ...(x3dh && { x3dh }),
  };
}

/** Changes the session only when the message was genuine. With `keepKey` the message can be opened again. */
export function decrypt(session: ChainSession, { n, nonce, ct, c }: CipherMessage, keepKey = false): string {
  const end = { chainKey: session.recvCk, recvN: session.recvN, skipped: session.skipped };
  const reached = reachKey(end, n, step, '[e2e]');
  const open = c === 'g' ? aes256gcmOpen : xchacha20poly1305Open;
  const plain = open(reached.mk, hexToBytes(nonce), hexToBytes(ct));

  session.recvCk = reached.chainKey;
  session.recvN = reached.recvN;
  keepSkipped(session.skipped, n, reached, keepKey);
  return bytesToUtf8(plain);
}
