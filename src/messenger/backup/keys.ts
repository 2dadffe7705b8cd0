import {
  argon2id,
  bytesToHex,
  hexToBytes,
  pbkdf2Sha256,
  randomBytes,
  utf8ToBytes,
  xchacha20poly1305Open,
  xchacha20poly1305Seal,
} from '#/platform/crypto';

// How the backup's key is locked away. A random master key seals the list of people. It leaves the phone only under
// keys that are derived from the password (PBKDF2, RFC 8018, or Argon2id, RFC 9106) or from the recovery phrase, sealed
// with XChaCha20-Poly1305. The forms are the published ones.

export type KdfParams =
  | { alg: 'pbkdf2'; hash: 'SHA-256'; c: number; keyLen: number }
  | { alg: 'argon2id'; v: number; t: number; m: number; p: number; keyLen: number };

export const DEFAULT_PBKDF2_PARAMS: KdfParams = { alg: 'pbkdf2', hash: 'SHA-256', c: 600_000, keyLen: 32 };
/** Only for backups that were made with it. */
export const DEFAULT_ARGON2ID_PARAMS: KdfParams = { alg: 'argon2id', v: 19, t: 3, m: 65_536, p: 1, keyLen: 32 };
export const DEFAULT_KDF_PARAMS = DEFAULT_PBKDF2_PARAMS;

const NONCE_BYTES = 24;
const TAG_BYTES = 16;

export const generateMasterKey = (): Uint8Array => randomBytes(32);
export const generateSalt = (): Uint8Array => randomBytes(16);

/** What a server's record says about the derivation; the usual one where it cannot be read. */
export function safeParseParams(text: string): KdfParams {
  try {
    const params = JSON.parse(text);
    const areNumbers = (...names: string[]) => names.every((name) => typeof params[name] === 'number');
    if (params.alg === 'argon2id' && areNumbers('t', 'm', 'p', 'keyLen')) return params;
    if (params.alg === 'pbkdf2' && params.hash === 'SHA-256' && areNumbers('c', 'keyLen')) return params;
  } catch {
    // Not JSON: the default, as for an unknown derivation.
  }
  return DEFAULT_KDF_PARAMS;
}

/** A server could otherwise name costs that make the phone stand still. */
const areBearable = (params: KdfParams): boolean =>
  params.keyLen <= 64 &&
  (params.alg === 'pbkdf2' ? params.c <= 10_000_000 : params.t <= 10 && params.m <= 262_144 && params.p <= 4);

/** The key that a password or a phrase gives. Takes a while, beside what the page does. */
export async function deriveWrappingKey(
  secret: string,
  salt: Uint8Array,
  params: KdfParams = DEFAULT_PBKDF2_PARAMS,
): Promise<Uint8Array> {
  if (!areBearable(params)) throw new Error('[backup] derivation too costly');
  const bytes = utf8ToBytes(secret);
  const key =
    params.alg === 'pbkdf2'
      ? await pbkdf2Sha256(bytes, salt, params.c, params.keyLen)
      : await argon2id(bytes, salt, params, params.keyLen);
  if (key.length !== params.keyLen) throw new Error('[backup] derived key length mismatch');
  return key;
}

/** A fresh nonce and the sealed bytes, in hexadecimal digits. */
export function seal(key: Uint8Array, bytes: Uint8Array): string {
  const nonce = randomBytes(NONCE_BYTES);
  return bytesToHex(nonce) + bytesToHex(xchacha20poly1305Seal(key, nonce, bytes));
}

/** Fails with another key than the one that sealed. */
export function unseal(key: Uint8Array, hex: string, what: string): Uint8Array {
  const bytes = hexToBytes(hex);
  if (bytes.length < NONCE_BYTES + TAG_BYTES) throw new Error(`[backup] ${what} too short`);
  return xchacha20poly1305Open(key, bytes.subarray(0, NONCE_BYTES), bytes.subarray(NONCE_BYTES));
}

export const wrapKey = (key: Uint8Array, wrappingKey: Uint8Array): string => seal(wrappingKey, key);
export const unwrapKey = (wrapped: string, wrappingKey: Uint8Array): Uint8Array =>
  unseal(wrappingKey, wrapped, 'wrapped key');

/** What a backup is sealed with, and how its wrapping keys are derived. */
export interface Keys {
  masterKey: Uint8Array;
  salt: Uint8Array;
  params: KdfParams;
}

export const newKeys = (): Keys => ({
  masterKey: generateMasterKey(),
  salt: generateSalt(),
  params: DEFAULT_KDF_PARAMS,
});

/** The wrapped key that this password, or phrase, opens. */
export const lockKey = async ({ masterKey, salt, params }: Keys, secret: string): Promise<string> =>
  wrapKey(masterKey, await deriveWrappingKey(secret, salt, params));
