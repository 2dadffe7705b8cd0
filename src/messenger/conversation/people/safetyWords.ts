import { wordlist } from '@scure/bip39/wordlists/english.js';
import { sha256, utf8ToBytes } from '#/platform/crypto';

// Part of a format: both phones have to derive the same words.
const SAFETY_WORDS_TAG = 'msgs-sn-v1:';
export const SAFETY_WORD_COUNT = 9;
const SAFETY_WORD_BITS = 11;

/** The digits of a fingerprint, without its letters. */
export const canonicalSafetyNumber = (fingerprint: string): string => fingerprint.replace(/[^0-9]/g, '');

/** The words that two people read to each other. None when the fingerprint has no digits. */
export function safetyWords(fingerprint: string): string[] {
  const digits = canonicalSafetyNumber(fingerprint);
  if (!digits) return [];
  const bits = Array.from(sha256(utf8ToBytes(SAFETY_WORDS_TAG + digits)), (byte) => byte.toString(2).padStart(8, '0'));
  const text = bits.join('');
  return Array.from({ length: SAFETY_WORD_COUNT }, (_, index) => {
    const at = index * SAFETY_WORD_BITS;
    return wordlist[Number.parseInt(text.slice(at, at + SAFETY_WORD_BITS), 2)] ?? '';
  });
}
