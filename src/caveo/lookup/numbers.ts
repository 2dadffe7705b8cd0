import { parsePhoneNumberFromString } from 'libphonenumber-js/min';

export const DEFAULT_REGION = 'GB';

/** A phone number found in free text. */
export interface DetectedNumber {
  e164: string;
  startsAt: number;
  endsAt: number;
}

/**
 * What may stand between the figures of one number: people write marks, and the programs they copy from add some that
 * nobody sees. A line break never does.
 */
const BETWEEN = String.raw`[^\S\n\r]|[().\-\u2010-\u2015\u2212/~\u00ad\u200b-\u200f\u202a-\u202e\u2060-\u2069]`;
const EVERYTHING_BETWEEN = new RegExp(String.raw`\(0\)|${BETWEEN}`, 'g');
const GLUE = new RegExp(`^(?:${BETWEEN}){0,4}$`);

/**
 * British mobiles are known by their shape. The parser's tables grow old with a build and leave out ranges that were
 * opened since; it is also a hundred times slower, and nearly every number asked about is one of these.
 */
const GB_MOBILE = /^(?:(?:\+|00)?440?|0)?(7[1-57-9]\d{3})(\d{5})$/;

/** A number as typed or stored: without a country code it is read as a British one. */
export function normaliseGB(typed: string | null | undefined): { e164: string; display: string } | null {
  const text = (typed ?? '').trim();
  const mobile = GB_MOBILE.exec(text.replace(EVERYTHING_BETWEEN, ''));
  if (mobile) {
    const [, start = '', end = ''] = mobile;
    return { e164: `+44${start}${end}`, display: `0${start.slice(0, 4)} ${start.slice(4)}${end}` };
  }
  try {
    const number = parsePhoneNumberFromString(text, DEFAULT_REGION);
    return number?.isValid() ? { e164: number.number, display: number.formatNational() } : null;
  } catch {
    return null;
  }
}

/** "15/03/2027" and "8pm": figures that belong to no number, though they may touch one. */
const DATE_OR_HOUR = /\b\d{1,2}\/\d{1,2}\/(?:\d{4}|\d{2})\b|\b\d{1,2}[ap]m\b/gi;
const FOREIGN_DIGIT = /[０-９٠-٩۰-۹๐-๙]/g;
/** 15 of an international number, and the "00" before it. */
const MAX_DIGITS = 17;
/** How a whole number may look, its separators removed: so the parser is asked about few groups that are none. */
const LIKELY = /^(?:\+\d{8,15}|00\d{8,15}|0[1-9]\d{8,9}|440\d{10}|[1-9]\d{8,11})$/;
/** Beginnings that announce a number. Without one it has to stand alone, in one piece. */
const ANNOUNCED = /^(?:[0+]|44|7\d{3})/;

interface Group {
  digits: string;
  startsAt: number;
  endsAt: number;
}

/**
 * The phone numbers in a text, each once, where it first stands. People write them between a room, a price and an
 * hour ("14 07700 900123 8pm"), so each group of digits is tried as the beginning of the longest number it can make.
 */
export function detectNumbers(text: string | null | undefined): DetectedNumber[] {
  const found = new Map<string, DetectedNumber>();
  // Both replacements keep every position as it was.
  const plain = (text ?? '')
    .replace(FOREIGN_DIGIT, (digit) => String(digit.charCodeAt(0) & 0xf))
    .replace(DATE_OR_HOUR, (time) => ' '.repeat(time.length));
  const groups = [...plain.matchAll(/\+?\d+/g)].map(
    ({ 0: digits, index }): Group => ({ digits, startsAt: index, endsAt: index + digits.length }),
  );

  for (let first = 0; first < groups.length; first += 1) {
    for (let last = lastOfRun(plain, groups, first); last >= first; last -= 1) {
      const { startsAt } = groups[first] as Group;
      const { endsAt } = groups[last] as Group;
      const e164 = readNumber(plain, startsAt, endsAt, last > first);
      if (!e164) continue;
      if (!found.has(e164)) found.set(e164, { e164, startsAt, endsAt });
      first = last;
      break;
    }
  }
  return [...found.values()];
}

/** The last group that can belong to a number which begins with the group `first`. */
function lastOfRun(text: string, groups: Group[], first: number) {
  let length = 0;
  let last = first - 1;
  for (let next = first; next < groups.length; next += 1) {
    const { digits, startsAt } = groups[next] as Group;
    length += digits.length;
    const before = groups[next - 1];
    const isGlued = next === first || (!digits.startsWith('+') && GLUE.test(text.slice(before?.endsAt, startsAt)));
    if (!isGlued || length > MAX_DIGITS) break;
    last = next;
  }
  return last;
}

function readNumber(text: string, startsAt: number, endsAt: number, isGrouped: boolean): string | null {
  const candidate = text.slice(startsAt, endsAt);
  if (!LIKELY.test(candidate.replace(/\(0\)|[^\d+]/g, ''))) return null;
  const isPartOfAWord = /[a-z$£€¥#]/i.test(text[startsAt - 1] ?? '');
  if (!ANNOUNCED.test(candidate) && (isGrouped || isPartOfAWord)) return null;
  return normaliseGB(candidate)?.e164 ?? null;
}

/** The numbers in a text with the form in which a person knows them. */
export const numbersFromText = (text: string) =>
  detectNumbers(text).map(({ e164 }) => ({ e164, display: normaliseGB(e164)?.display ?? e164 }));
