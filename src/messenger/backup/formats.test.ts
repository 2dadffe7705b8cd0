import { bytesToHex, hexToBytes } from '#/platform/crypto';
import type { BackupPerson } from '../chat/records';
import { openBlob, padToBucket, sealBlob, unpad } from './blob';
import {
  areCostsSound,
  DEFAULT_ARGON2ID_PARAMS,
  DEFAULT_KDF_PARAMS,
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
  expect(sealBlob([], key)).toHaveLength(8272);
  expect(sealBlob([person], key)).toHaveLength(8272);
  expect(sealBlob([person], key)).not.toBe(sealBlob([person], key));
  expect(openBlob(sealBlob([person], key), key)).toEqual([person]);
  expect(openBlob(sealBlob([null as never, person], key), key)).toEqual([person]);
  const sizes = [4092, 4093, 65_532, 65_533].map((length) => padToBucket(new Uint8Array(length)).length);
  expect(sizes).toEqual([4096, 16_384, 65_536, 131_072]);
});

test('what is no sealed list is refused', () => {
  const key = generateMasterKey();
  expect(() => openBlob('00'.repeat(39), key)).toThrow('sealed blob too short');
  expect(() => openBlob(sealBlob([], key), generateMasterKey())).toThrow();
  expect(() => openBlob(seal(key, padToBucket(new TextEncoder().encode('{"v":2,"people":[]}'))), key)).toThrow(
    'unknown blob shape',
  );
  expect(() => unpad(hexToBytes('00000009aabb'))).toThrow('length header invalid');
  expect(() => unpad(hexToBytes('0000'))).toThrow('padded blob too short');
});

test('a key is 144 digits long under another one, which alone opens it', async () => {
  const [key, salt] = [generateMasterKey(), hexToBytes('00'.repeat(16))];
  const wrapped = wrapKey(key, await deriveWrappingKey('secret', salt));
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

test('the costs of a derivation have limits, and the usual ones stand in for what cannot be read', () => {
  expect(safeParseParams(JSON.stringify(DEFAULT_ARGON2ID_PARAMS))).toEqual(DEFAULT_ARGON2ID_PARAMS);
  for (const text of ['?', 'null', '{"alg":"scrypt"}', '{"alg":"pbkdf2","hash":"SHA-1","c":600000,"keyLen":32}']) {
    expect(safeParseParams(text)).toBe(DEFAULT_KDF_PARAMS);
  }
  expect([DEFAULT_KDF_PARAMS, DEFAULT_ARGON2ID_PARAMS].every(areCostsSound)).toBe(true);
  const usual = { alg: 'pbkdf2', hash: 'SHA-256', c: 600_000, keyLen: 32 } as const;
  expect(areCostsSound({ ...usual, c: 599_999 })).toBe(false);
  expect(areCostsSound({ ...usual, c: 10_000_001 })).toBe(false);
  expect(areCostsSound({ ...usual, keyLen: 16 })).toBe(false);
  expect(areCostsSound({ alg: 'argon2id', v: 16, t: 3, m: 65_536, p: 1, keyLen: 32 })).toBe(false);
  expect(areCostsSound({ alg: 'argon2id', v: 19, t: 3, m: 300_000, p: 1, keyLen: 32 })).toBe(false);
});

test('a phrase is twelve words, however they are typed', () => {
  const phrase = generatePhrase();
  expect(looksLikePhrase(phrase)).toBe(true);
  expect(normalizePhrase(`\n ${phrase.toUpperCase().replaceAll(' ', ' \t\n ')} `)).toBe(phrase);
  expect(looksLikePhrase(`${phrase} more`)).toBe(false);
  expect(looksLikePhrase('')).toBe(false);
});
