// HKDF with SHA-256 (RFC 5869), always with a salt of 32 zero bytes.

import { bytesToHex, hexToBytes, hkdfSha256, utf8ToBytes } from '#/platform/crypto';

const ZERO_SALT = new Uint8Array(32);

/** Derives a key from another one. The label separates the purposes. */
export const derive = (key: Uint8Array, label: Uint8Array, length = 32): Uint8Array =>
  hkdfSha256(key, ZERO_SALT, label, length);

/** Accepts lowercase hexadecimal text only, because keys are compared as text. */
export const isKeyText = (value: unknown): value is string => typeof value === 'string' && /^[0-9a-f]{64}$/.test(value);

export function keyBytes(text: unknown): Uint8Array {
  if (!isKeyText(text)) throw new TypeError('[e2e] malformed key');
  return hexToBytes(text);
}

export function joinBytes(...parts: Uint8Array[]): Uint8Array {
  const joined = new Uint8Array(parts.reduce((length, part) => length + part.length, 0));
  let at = 0;
  for (const part of parts) {
    joined.set(part, at);
    at += part.length;
  }
  return joined;
}

/** A message chain: each chain key gives the key of one message and the chain key after it. */
export interface ChainStep {
  mk: Uint8Array;
  next: string;
}

export function chainStepper(protocol: string): (chainKey: string) => ChainStep {
  const messageLabel = utf8ToBytes(`${protocol}|mk`);
  const chainLabel = utf8ToBytes(`${protocol}|ck`);
  return (chainKey) => {
    const key = hexToBytes(chainKey);
    return { mk: derive(key, messageLabel), next: bytesToHex(derive(key, chainLabel)) };
  };
}
