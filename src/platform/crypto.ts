import { hchacha } from '@noble/ciphers/chacha.js';
import native from 'react-native-quick-crypto';
import { checkBase64, checkHex, checkLength, isSoundSigningKey } from './crypto.checks';
import type { Argon2Cost, KeyPair, Open, Seal } from './crypto.types';

// The native library answers with buffers of its own kind; callers get plain bytes.
const plain = (bytes: Uint8Array | ArrayBuffer): Uint8Array => new Uint8Array(bytes);

export const randomBytes = (length: number): Uint8Array => plain(native.randomBytes(length));

export const sha256 = (bytes: Uint8Array): Uint8Array => plain(native.createHash('sha256').update(bytes).digest());

export const hkdfSha256 = (key: Uint8Array, salt: Uint8Array, info: Uint8Array, length: number): Uint8Array =>
  plain(native.hkdfSync('sha256', key, salt, info, length));

/** Runs beside the event thread. */
export const pbkdf2Sha256 = (
  secret: Uint8Array,
  salt: Uint8Array,
  rounds: number,
  length: number,
): Promise<Uint8Array> =>
  new Promise((resolve, reject) => {
    native.pbkdf2(secret, salt, rounds, length, 'sha256', (error, key) => (key ? resolve(plain(key)) : reject(error)));
  });

/** Argon2id, version 0x13 (RFC 9106). Runs beside the event thread. */
export const argon2id = (
  secret: Uint8Array,
  salt: Uint8Array,
  { t, m, p }: Argon2Cost,
  length: number,
): Promise<Uint8Array> =>
  new Promise((resolve, reject) => {
    const cost = { passes: t, memory: m, parallelism: p, tagLength: length };
    native.argon2('argon2id', { message: secret, nonce: salt, ...cost }, (error, key) =>
      error ? reject(error) : resolve(plain(key)),
    );
  });

type Curve = 'X25519' | 'Ed25519';

/** What PKCS #8 puts before the bytes of a secret key. JWK would ask for the public half, too. */
const SECRET_KEY_HEAD: Record<Curve, string> = {
  X25519: '302e020100300506032b656e04220420',
  Ed25519: '302e020100300506032b657004220420',
};

function secretKeyObject(crv: Curve, bytes: Uint8Array) {
  checkLength('A secret key', bytes, 32);
  const key = new Uint8Array(48);
  key.set(hexToBytes(SECRET_KEY_HEAD[crv]));
  key.set(bytes, 16);
  return native.createPrivateKey({ key, format: 'der', type: 'pkcs8' });
}

function publicKeyObject(crv: Curve, bytes: Uint8Array) {
  checkLength('A public key', bytes, 32);
  return native.createPublicKey({ key: { kty: 'OKP', crv, x: write(bytes, 'base64url') }, format: 'jwk' });
}

const publicKeyOf = (crv: Curve, secretKey: Uint8Array): Uint8Array =>
  read(secretKeyObject(crv, secretKey).export({ format: 'jwk' }).x ?? '', 'base64url');

function newKeyPair(curve: Curve): KeyPair {
  const secretKey = randomBytes(32);
  return { secretKey, publicKey: publicKeyOf(curve, secretKey) };
}

export const ed25519KeyPair = (): KeyPair => newKeyPair('Ed25519');

export const ed25519Sign = (message: Uint8Array, secretKey: Uint8Array): Uint8Array =>
  plain(native.sign(null, message, secretKeyObject('Ed25519', secretKey)));

export function ed25519Verify(signature: Uint8Array, message: Uint8Array, signer: Uint8Array): boolean {
  if (signature.length !== 64 || signer.length !== 32 || !isSoundSigningKey(signer)) return false;
  return native.verify(null, message, publicKeyObject('Ed25519', signer), signature);
}

export const x25519KeyPair = (): KeyPair => newKeyPair('X25519');
export const x25519PublicKey = (secretKey: Uint8Array): Uint8Array => publicKeyOf('X25519', secretKey);

/** Fails for a public key of small order, which would make the secret predictable. */
export function x25519SharedSecret(secretKey: Uint8Array, publicKey: Uint8Array): Uint8Array {
  const keys = { privateKey: secretKeyObject('X25519', secretKey), publicKey: publicKeyObject('X25519', publicKey) };
  return plain(native.diffieHellman(keys) as Uint8Array);
}

type Cipher = 'aes-256-gcm' | 'chacha20-poly1305';
const TAG_BYTES = 16;

function seal(
  cipher: Cipher,
  key: Uint8Array,
  nonce: Uint8Array,
  bytes: Uint8Array,
  associated?: Uint8Array,
): Uint8Array {
  checkLength('A key', key, 32);
  checkLength('The nonce', nonce, 12);
  const sealing = native.createCipheriv(cipher, key, nonce, { authTagLength: TAG_BYTES });
  if (associated) sealing.setAAD(native.Buffer.from(associated));
  const sealed = new Uint8Array(bytes.length + TAG_BYTES);
  sealed.set(sealing.update(bytes));
  sealing.final();
  sealed.set(sealing.getAuthTag(), bytes.length);
  return sealed;
}

/** Nothing of what was opened is handed on before its tag has been checked. */
function open(
  cipher: Cipher,
  key: Uint8Array,
  nonce: Uint8Array,
  sealed: Uint8Array,
  associated?: Uint8Array,
): Uint8Array {
  checkLength('A key', key, 32);
  checkLength('The nonce', nonce, 12);
  if (sealed.length < TAG_BYTES) throw new RangeError('The sealed bytes are shorter than their tag');
  const opening = native.createDecipheriv(cipher, key, nonce, { authTagLength: TAG_BYTES });
  if (associated) opening.setAAD(native.Buffer.from(associated));
  opening.setAuthTag(native.Buffer.from(sealed.subarray(-TAG_BYTES)));
  const opened = plain(opening.update(sealed.subarray(0, -TAG_BYTES)));
  opening.final();
  return opened;
}

const words = (bytes: Uint8Array) => new Uint32Array(Uint8Array.from(bytes).buffer);
const expand32byteK = Uint32Array.of(0x61707865, 0x3320646e, 0x79622d32, 0x6b206574);

/** XChaCha20 is ChaCha20 under a key made from the first 16 bytes of the nonce, with the last 8 as its own nonce. */
function extendNonce(key: Uint8Array, nonce: Uint8Array): [key: Uint8Array, nonce: Uint8Array] {
  checkLength('A key', key, 32);
  checkLength('The nonce', nonce, 24);
  const subkey = new Uint32Array(8);
  hchacha(expand32byteK, words(key), words(nonce.subarray(0, 16)), subkey);
  const shortNonce = new Uint8Array(12);
  shortNonce.set(nonce.subarray(16), 4);
  return [new Uint8Array(subkey.buffer), shortNonce];
}

export const chacha20poly1305Seal: Seal = (key, nonce, bytes, associated) =>
  seal('chacha20-poly1305', key, nonce, bytes, associated);

export const chacha20poly1305Open: Open = (key, nonce, sealed, associated) =>
  open('chacha20-poly1305', key, nonce, sealed, associated);

export const xchacha20poly1305Seal: Seal = (key, nonce, bytes, associated) =>
  chacha20poly1305Seal(...extendNonce(key, nonce), bytes, associated);

export const xchacha20poly1305Open: Open = (key, nonce, sealed, associated) =>
  chacha20poly1305Open(...extendNonce(key, nonce), sealed, associated);

export const aes256gcmSeal: Seal = (key, nonce, bytes, associated) =>
  seal('aes-256-gcm', key, nonce, bytes, associated);

export const aes256gcmOpen: Open = (key, nonce, sealed, associated) =>
  open('aes-256-gcm', key, nonce, sealed, associated);

type Encoding = 'hex' | 'utf8' | 'base64' | 'base64url';

const read = (text: string, encoding: Encoding) => new Uint8Array(native.stringToBuffer(text, encoding));
const write = (bytes: Uint8Array, encoding: Encoding) =>
  native.bufferToString(bytes.buffer as ArrayBuffer, encoding, bytes.byteOffset, bytes.byteOffset + bytes.byteLength);

export const utf8ToBytes = (text: string): Uint8Array => read(text, 'utf8');
export const bytesToUtf8 = (bytes: Uint8Array): string => write(bytes, 'utf8');
export const bytesToHex = (bytes: Uint8Array): string => write(bytes, 'hex');
export const bytesToBase64 = (bytes: Uint8Array): string => write(bytes, 'base64');

export function hexToBytes(text: string): Uint8Array {
  checkHex(text);
  return read(text, 'hex');
}

export function base64ToBytes(text: string): Uint8Array {
  checkBase64(text);
  return read(text, 'base64');
}
