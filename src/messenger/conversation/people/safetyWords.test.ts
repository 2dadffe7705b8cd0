import { createHash } from 'node:crypto';
import { wordlist } from '@scure/bip39/wordlists/english.js';
import { safetyWords } from './safetyWords';

test('the words are the first 99 bits of the hash of the figures', () => {
  const fingerprint = `${'a1b2c3d4e5f6'.repeat(5)}7890`;
  const hash = BigInt(
    `0x${createHash('sha256').update('msgs-sn-v1:1234561234561234561234561234567890').digest('hex')}`,
  );
  const expected = Array.from({ length: 9 }, (_, index) => {
    const shift = BigInt(256 - 11 * (index + 1));
    return wordlist[Number((hash >> shift) & 2047n)];
  });
  expect(safetyWords(fingerprint)).toEqual(expected);
});

test('letters do not count, and nothing but letters gives no words', () => {
  expect(safetyWords('1a2b3c')).toEqual(safetyWords('f1e2d3'));
  expect(safetyWords('abcdef')).toEqual([]);
});
