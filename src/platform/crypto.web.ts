import { gcm } from '@noble/ciphers/aes.js';
import { chacha20poly1305, xchacha20poly1305 } from '@noble/ciphers/chacha.js';
import { ed25519, x25519 } from '@noble/curves/ed25519.js';
import { argon2idAsync } from '@noble/hashes/argon2.js';
import { hkdf } from '@noble/hashes/hkdf.js';
import { sha256 as sha256Hash } from '@noble/hashes/sha2.js';
import * as noble from '@noble/hashes/utils.js';
import { checkBase64, checkHex, checkLength, isSoundSigningKey } from './crypto.checks';
import type { Argon2Cost, KeyPair, Open, Seal } from './crypto.types';

export const randomBytes = (length: number): Uint8Array => noble.randomBytes(length);

export const sha256 = (bytes: Uint8Array): Uint8Array => sha256Hash(bytes);

export const hkdfSha256 = (key: Uint8Array, salt: Uint8Array, info: Uint8Array, length: number): Uint8Array =>
  hkdf(sha256Hash, key, salt, info, length);

/** Runs beside the event thread. */
export async function pbkdf2Sha256(
  secret: Uint8Array,
  salt: Uint8Array,
  rounds: number,
  length: number,
): Promise<Uint8Array> {
  const key = await crypto.subtle.importKey('raw', secret.slice(), 'PBKDF2', false, ['deriveBits']);
  const algorithm = { name: 'PBKDF2', hash: 'SHA-256', salt: salt.slice(), iterations: rounds };
  return new Uint8Array(await crypto.subtle.deriveBits(algorithm, key, length * 8));
}

/** Argon2id, version 0x13 (RFC 9106). Pauses every 10 ms, so that the page stays alive. */
export const argon2id = (secret: Uint8Array, salt: Uint8Array, cost: Argon2Cost, length: number): Promise<Uint8Array> =>
  argon2idAsync(secret, salt, { ...cost, dkLen: length, asyncTick: 10 });

export const ed25519KeyPair = (): KeyPair => ed25519.keygen();
export const ed25519Sign = (message: Uint8Array, secretKey: Uint8Array): Uint8Array => ed25519.sign(message, secretKey);

export function ed25519Verify(signature: Uint8Array, message: Uint8Array, signer: Uint8Array): boolean {
  if (signature.length !== 64 || signer.length !== 32 || !isSoundSigningKey(signer)) return false;
  return ed25519.verify(signature, message, signer, { zip215: false });
}

export const x25519KeyPair = (): KeyPair => x25519.keygen();
export const x25519PublicKey = (secretKey: Uint8Array): Uint8Array => x25519.getPublicKey(secretKey);

/** Fails for a public key of small order, which would make the secret predictable. */
export const x25519SharedSecret = (secretKey: Uint8Array, publicKey: Uint8Array): Uint8Array =>
  x25519.getSharedSecret(secretKey, publicKey);

export const chacha20poly1305Seal: Seal = (key, nonce, bytes, associated) =>
  chacha20poly1305(key, nonce, associated).encrypt(bytes);

export const chacha20poly1305Open: Open = (key, nonce, sealed, associated) =>
  chacha20poly1305(key, nonce, associated).decrypt(sealed);

export const xchacha20poly1305Seal: Seal = (key, nonce, bytes, associated) =>
  xchacha20poly1305(key, nonce, associated).encrypt(bytes);

export const xchacha20poly1305Open: Open = (key, nonce, sealed, associated) =>
  xchacha20poly1305(key, nonce, associated).decrypt(sealed);

function aes256gcm(key: Uint8Array, nonce: Uint8Array, associated?: Uint8Array) {
  checkLength('A key', key, 32);
  checkLength('The nonce', nonce, 12);
  return gcm(key, nonce, associated);
}

export const aes256gcmSeal: Seal = (key, nonce, bytes, associated) => aes256gcm(key, nonce, associated).encrypt(bytes);

export const aes256gcmOpen: Open = (key, nonce, sealed, associated) =>
  aes256gcm(key, nonce, associated).decrypt(sealed);

const decoder = new TextDecoder('utf-8', { ignoreBOM: true });

export const utf8ToBytes = (text: string): Uint8Array => new TextEncoder().encode(text);
export const bytesToUtf8 = (bytes: Uint8Array): string => decoder.decode(bytes);
export const bytesToHex = (bytes: Uint8Array): string => noble.bytesToHex(bytes);

export function hexToBytes(text: string): Uint8Array {
  checkHex(text);
  return noble.hexToBytes(text);
}

export function bytesToBase64(bytes: Uint8Array): string {
  let binary = '';
  // In pieces: an engine takes only so many arguments.
  for (let at = 0; at < bytes.length; at += 0x8000) binary += String.fromCharCode(...bytes.subarray(at, at + 0x8000));
  return btoa(binary);
}

export function base64ToBytes(text: string): Uint8Array {
  checkBase64(text);
  const binary = atob(text);
  const bytes = new Uint8Array(binary.length);
  for (let at = 0; at < bytes.length; at += 1) bytes[at] = binary.charCodeAt(at);
  return bytes;
}
