import {
  bytesToHex,
  bytesToUtf8,
  hexToBytes,
  randomBytes,
  utf8ToBytes,
  xchacha20poly1305Open,
  xchacha20poly1305Seal,
} from '#/platform/crypto';
import { waitInFront } from './pace';

const NONCE_BYTES = 24;

/** Large records are processed in pieces, so that the screen stays responsive. */
const PIECE_BYTES = 512 * 1024;
const LONGEST_STRETCH_MS = 8;

async function inPieces(length: number, work: (from: number, to: number) => void) {
  let since = 0;
  for (let at = 0; at < length; at += PIECE_BYTES) {
    if (length > PIECE_BYTES && Date.now() - since > LONGEST_STRETCH_MS) {
      await waitInFront(0);
      since = Date.now();
    }
    work(at, at + PIECE_BYTES);
  }
}

/** The form of every secure record: the nonce and the sealed text, both in hexadecimal digits. */
export async function sealText(key: Uint8Array, text: string) {
  if (text.length > PIECE_BYTES) await waitInFront(0);
  const nonce = randomBytes(NONCE_BYTES);
  const sealed = xchacha20poly1305Seal(key, nonce, utf8ToBytes(text));
  let stored = `${bytesToHex(nonce)}:`;
  await inPieces(sealed.length, (from, to) => {
    stored += bytesToHex(sealed.subarray(from, to));
  });
  return stored;
}

export async function openText(key: Uint8Array, stored: string) {
  const [nonce = '', hex = ''] = stored.split(':');
  const sealed = new Uint8Array(hex.length / 2);
  await inPieces(sealed.length, (from, to) => sealed.set(hexToBytes(hex.slice(from * 2, to * 2)), from));
  if (sealed.length > PIECE_BYTES) await waitInFront(0);
  return bytesToUtf8(xchacha20poly1305Open(key, hexToBytes(nonce), sealed));
}

/** The name is authenticated with the content, so that files cannot be swapped. */
export function sealFile(key: Uint8Array, name: string, bytes: Uint8Array): Uint8Array {
  const nonce = randomBytes(NONCE_BYTES);
  const sealed = xchacha20poly1305Seal(key, nonce, bytes, utf8ToBytes(name));
  const file = new Uint8Array(NONCE_BYTES + sealed.length);
  file.set(nonce);
  file.set(sealed, NONCE_BYTES);
  return file;
}

export const openFile = (key: Uint8Array, name: string, file: Uint8Array): Uint8Array =>
  xchacha20poly1305Open(key, file.subarray(0, NONCE_BYTES), file.subarray(NONCE_BYTES), utf8ToBytes(name));
