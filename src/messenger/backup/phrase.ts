import { wordlist } from '@scure/bip39/wordlists/english.js';
import { randomBytes } from '#/platform/crypto';

export const PHRASE_WORD_COUNT = 12;

/**
 * Twelve words of the English list of BIP-39. Unlike that proposal's own phrases these have no checksum: they are a
 * pass phrase, and nothing is worked out from their numbers.
 */
export function generatePhrase(): string {
  const bytes = randomBytes(2 * PHRASE_WORD_COUNT);
  const drawn = Array.from({ length: PHRASE_WORD_COUNT }, (_, index) => {
    const number = ((bytes[2 * index] ?? 0) << 8) | (bytes[2 * index + 1] ?? 0);
    return wordlist[number % wordlist.length];
  });
  return drawn.join(' ');
}

/** What the key is derived from: casing and spacing do not matter. */
export const normalizePhrase = (text: string): string => text.trim().toLowerCase().replace(/\s+/g, ' ');

/** Whether it is worth a try. */
export const looksLikePhrase = (text: string): boolean => normalizePhrase(text).split(' ').length === PHRASE_WORD_COUNT;
