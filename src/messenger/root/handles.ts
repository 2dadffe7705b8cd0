import { USERNAME_MAX, USERNAME_MIN, USERNAME_PATTERN } from '#/ui/usernames';
import type { MessagesKey } from '../ui/text';

const FIRST = [
  'amber',
  'sixth',
  'juno',
  'north',
  'quiet',
  'ivory',
  'slate',
  'marsh',
  'linen',
  'copper',
  'ember',
  'wren',
];
const SECOND = [
  'wren',
  'floor',
  'harbour',
  'orchard',
  'field',
  'lark',
  'fox',
  'reed',
  'birch',
  'haven',
  'moth',
  'fern',
];
const SUFFIXES = ['k', 'm', 'j', 'r'];
const SUFFIX_CHANCE = 0.4;

export type HandleCheck =
  'idle' | 'short' | 'long' | 'format' | 'checking' | 'available' | 'taken' | 'reserved' | 'invalid' | 'error';

/** The handle behind what somebody typed. */
export const normaliseHandle = (typed: string): string => typed.trim().replace(/^@/, '').toLowerCase();

/** What can be said of a handle without asking the back end; null when it has to be asked. */
export function faultOf(handle: string): HandleCheck | null {
  if (handle === '') return 'idle';
  if (handle.length < USERNAME_MIN) return 'short';
  if (handle.length > USERNAME_MAX) return 'long';
  return USERNAME_PATTERN.test(handle) ? null : 'format';
}

const ANSWERS = ['available', 'taken', 'reserved', 'error'];

/** Every answer without a known status counts as "invalid". */
export const checkFromAnswer = (status: unknown): HandleCheck =>
  typeof status === 'string' && ANSWERS.includes(status) ? (status as HandleCheck) : 'invalid';

export const CHECK_LABELS: Partial<Record<HandleCheck, MessagesKey>> = {
  available: 'messages.handle.available',
  taken: 'messages.handle.taken',
  reserved: 'messages.handle.not_allowed',
  invalid: 'messages.handle.not_allowed',
  short: 'messages.handle.too_short',
  long: 'messages.handle.too_long',
  format: 'messages.handle.format_hint',
  error: 'messages.handle.check_connection',
};

const one = (words: readonly string[]) => words[Math.floor(Math.random() * words.length)] ?? '';

function suggestion(): string {
  const suffix = Math.random() < SUFFIX_CHANCE ? `_${one(SUFFIXES)}` : '';
  return `${one(FIRST)}${one(SECOND)}${suffix}`.slice(0, USERNAME_MAX);
}

export const suggestions = (): string[] => [suggestion(), suggestion(), suggestion()];
