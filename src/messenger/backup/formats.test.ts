/*
 * Checks the stored forms of a backup without a server: the padded and sealed list, the wrapped
 * key, the derivation parameters and the phrase. Exact lengths and a fixed digest pin these forms,
 * since a copy sealed earlier must still open.
 */
import { bytesToHex, hexToBytes } from '#/platform/crypto';
import type { BackupPerson } from '../chat/records';
import { openBlob, padToBucket, sealBlob, unpad } from './blob';
import {
  DEFAULT_ARGON2ID_PARAMS,
  DEFAULT_KDF_PARAMS,
  DEFAULT_PBKDF2_PARAMS,
  deriveWrappingKey,
  generateMasterKey,
  safeParseParams,
  seal,
  unwrapKey,
  wrapKey,
} from './keys';
import { generatePhrase, looksLikePhrase, normalizePhrase } from './phrase';

const person: BackupPerson = { userId: 'u1', handle: '@noor', name: 'Noor, Glasgow', firstContactAt: 1, saved: true };

test('a sealed list tells only which size it fits into', () => {
  const key = generateMasterKey();
  // 4096 padded bytes, a 24-byte nonce and a 16-byte tag make 4136 bytes, or 8272 hex digits.
  expect(sealBlob([], key)).toHaveLength(8272);
  expect(sealBlob([person], key)).toHaveLength(8272);
  // Each sealing draws a new nonce, so equal lists give different text.
  expect(sealBlob([person], key)).not.toBe(sealBlob([person], key));
  expect(openBlob(sealBlob([person], key), key)).toEqual([person]);
  expect(openBlob(sealBlob([null as never, person], key), key)).toEqual([person]);
  // The 4-byte length header counts too: 4092 bytes just fill the first size, and 4093 need the
  // next. Beyond the largest size, multiples of 65,536 are used.
  const sizes = [4092, 4093, 65_532, 65_533].map((length) => padToBucket(new Uint8Array(length)).length);
  expect(sizes).toEqual([4096, 16_384, 65_536, 131_072]);
});

test('what is no sealed list is refused', () => {
  const key = generateMasterKey();
  // 39 bytes are one fewer than nonce and tag need.
  expect(() => openBlob('00'.repeat(39), key)).toThrow('sealed blob too short');
  expect(() => openBlob(sealBlob([], key), generateMasterKey())).toThrow();
  // Sealed and padded correctly, so that only the version check can refuse it.
  expect(() => openBlob(seal(key, padToBucket(new TextEncoder().encode('{"v":2,"people":[]}'))), key)).toThrow(
    'unknown blob shape',
  );
  // The header claims nine bytes, but two follow.
  expect(() => unpad(hexToBytes('00000009aabb'))).toThrow('length header invalid');
  expect(() => unpad(hexToBytes('0000'))).toThrow('padded blob too short');
});

test('a key is 144 digits long under another one, which alone opens it', async () => {
  const [key, salt] = [generateMasterKey(), hexToBytes('00'.repeat(16))];
  const wrapped = wrapKey(key, await deriveWrappingKey('secret', salt));
  // 24 bytes of nonce, 32 of key and 16 of tag are 72 bytes.
  expect(wrapped).toHaveLength(144);
  expect(unwrapKey(wrapped, await deriveWrappingKey('secret', salt))).toEqual(key);
  const other = await deriveWrappingKey('Secret', salt);
  expect(() => unwrapKey(wrapped, other)).toThrow();
  expect(() => unwrapKey(wrapped.slice(0, 78), other)).toThrow('wrapped key too short');
});

test('backups that were made with Argon2id open', async () => {
  const params = { alg: 'argon2id', v: 19, t: 2, m: 65_536, p: 1, keyLen: 32 } as const;
  const key = await deriveWrappingKey('password', new TextEncoder().encode('somesalt'), params);
  expect(bytesToHex(key)).toBe('09316115d5cf24ed5a15a31a3ba326e5cf32edc24702987c02b6566f61913cf7');
});

test('the costs of a derivation are those of the record, and the usual ones where it cannot be read', async () => {
  for (const params of [DEFAULT_ARGON2ID_PARAMS, { ...DEFAULT_KDF_PARAMS, c: 1 }]) {
    expect(safeParseParams(JSON.stringify(params))).toEqual(params);
  }
  for (const text of ['?', 'null', '{"alg":"scrypt"}', '{"alg":"pbkdf2","hash":"SHA-1","c":600000,"keyLen":32}']) {
    // The very default object comes back, also for PBKDF2 with another hash.
    expect(safeParseParams(text)).toBe(DEFAULT_KDF_PARAMS);
  }
  const salt = new Uint8Array(16);
  // The limits are checked before any derivation starts, so these huge costs are never spent.
  for (const excess of [{ c: 1e12 }, { keyLen: 1e9 }]) {
    await expect(deriveWrappingKey('secret', salt, { ...DEFAULT_PBKDF2_PARAMS, ...excess })).rejects.toThrow('costly');
  }
  const heavy = { ...DEFAULT_ARGON2ID_PARAMS, m: 1e9 };
  await expect(deriveWrappingKey('secret', salt, heavy)).rejects.toThrow('costly');
});

test('a phrase is twelve words, however they are typed', () => {
  const phrase = generatePhrase();
  expect(looksLikePhrase(phrase)).toBe(true);
  // The wrapping key is derived from the exact text, so case and spacing must not alter it.
  expect(normalizePhrase(`\n ${phrase.toUpperCase().replaceAll(' ', ' \t\n ')} `)).toBe(phrase);
  expect(looksLikePhrase(`${phrase} more`)).toBe(false);
  expect(looksLikePhrase('')).toBe(false);
});
