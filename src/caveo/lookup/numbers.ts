import { parsePhoneNumberFromString } from 'libphonenumber-js/min';
import { withPlainDigits } from '#/ui/phoneNumbers';

export const DEFAULT_REGION = 'GB';

/** A phone number found in free text. */
export interface DetectedNumber {
  e164: string;
  startsAt: number;
  endsAt: number;
}

/**
 * What may stand between the digits of one number: punctuation, and the invisible characters that some programs add to
 * copied text. Never a line break.
 */
const BETWEEN = String.raw`[^\S\n\r]|[().\-\u2010-\u2015\u2212/~\u00ad\u200b-\u200f\u202a-\u202e\u2060-\u2069]`;
const EVERYTHING_BETWEEN = new RegExp(String.raw`\(0\)|${BETWEEN}`, 'g');
const GLUE = new RegExp(`^(?:${BETWEEN}){0,4}$`);

/**
 * British mobiles are known by their shape. The parser's tables grow old with a build and leave out ranges that were
 * opened since; it is also a hundred times slower, and nearly every number asked about is one of these.
 */
const GB_MOBILE = /^(?:(?:\+|00)?440?|0)?(7[1-57-9]\d{3})(\d{5})$/;

const readMobile = (text: string) => GB_MOBILE.exec(text.replace(EVERYTHING_BETWEEN, ''));

/**
 * 141 and #31# hide the caller's own number, 1470 and *31# show it; none belongs to the number that follows. What is too
 * short to be a number with a 0 before it stays whole: "1 410 555 0123" is an American one.
 */
const CALLER_ID_PREFIX = /^\s*(?:141|1470|[#*]31#)\D*(?=\+|0(?:\D*\d){8})/;

export const withoutCallerIdPrefix = (typed: string): string => typed.replace(CALLER_ID_PREFIX, '');

/** A number as typed or stored: without a country code it is read as a British one. */
export function normaliseGB(typed: string | null | undefined): { e164: string; display: string } | null {
  const text = withoutCallerIdPrefix(typed ?? '').trim();
  const mobile = readMobile(text);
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
/** 15 of an international number, and the "00" before it. */
const MAX_DIGITS = 17;
/** How a whole number may look, its separators removed: so the parser is asked about few groups that are none. */
const LIKELY = /^(?:\+\d{7,15}|00\d{7,15}|0[1-9]\d{8,9}|440\d{10}|[1-9]\d{8,11})$/;
/** Beginnings that announce a number. Without one it has to stand alone, in one piece. */
const ANNOUNCED = /^(?:[0+]|44|7\d{3})/;
/** The longest group that may be an hour, a price or a count behind a number instead of its end. */
const MAX_LOOSE_DIGITS = 3;
/** A text of 245 numbers from 245 countries needs a third of it; one made of nothing but figures would take seconds. */
const MAX_PARSER_CALLS = 1000;

/** A run of figures. */
interface Group {
  digits: string;
  startsAt: number;
  endsAt: number;
  /** It can belong to the same number as the group before it. */
  isGlued: boolean;
}

/**
 * The phone numbers in a text, each once, where it first stands. People write them between a room, a price and an hour
 * ("14 07700 900123 2 hours"). Where that leaves several readings, all of them are given: a number that was missed
 * would read as "Nothing reported". A text with too many candidates gives none.
 */
export function detectNumbers(text: string | null | undefined): DetectedNumber[] {
  try {
    return findNumbers(text ?? '');
  } catch {
    return [];
  }
}

/** Fails on a text with too many candidates. */
function findNumbers(text: string): DetectedNumber[] {
  // Both replacements keep every position as it was.
  const plain = withPlainDigits(text).replace(DATE_OR_HOUR, (time) => ' '.repeat(time.length));
  const groups = groupsOf(plain);
  const found = new Map<string, DetectedNumber>();
  let parserCalls = 0;

  /** Adds the number that the groups `first` to `last` make, if they make one. */
  function add(first: number, last: number): boolean {
    const { startsAt } = groups[first] as Group;
    const { endsAt } = groups[last] as Group;
    const digits = groups.slice(first, last + 1).map((group) => group.digits);
    if (!LIKELY.test(digits.join(''))) return false;

    const candidate = plain.slice(startsAt, endsAt);
    parserCalls += Number(!readMobile(candidate));
    if (parserCalls > MAX_PARSER_CALLS) throw new Error('too many candidates');
    const e164 = normaliseGB(candidate)?.e164;
    if (e164 && !found.has(e164)) found.set(e164, { e164, startsAt, endsAt });
    return e164 !== undefined;
  }

  /** The last group of the numbers found so far. One that begins before it counts only if it ends after it. */
  let end = -1;
  for (let first = 0; first < groups.length; first += 1) {
    for (let last = lastOfRun(plain, groups, first); last >= first && last > end; last -= 1) {
      if (!add(first, last)) continue;
      for (let loose = last; loose > first && loose > end + 1 && isLoose(groups[loose]); loose -= 1) {
        add(first, loose - 1);
      }
      end = last;
      break;
    }
  }
  return [...found.values()].sort((a, b) => a.startsAt - b.startsAt);
}

function groupsOf(text: string): Group[] {
  let endsAt = 0;
  return [...text.matchAll(/\+?\d+/g)].map(({ 0: digits, index: startsAt }) => {
    const isGlued = !digits.startsWith('+') && GLUE.test(text.slice(endsAt, startsAt));
    endsAt = startsAt + digits.length;
    // The "(0)" of "+44 (0)7700 900123" is not dialled.
    const isTrunkZero = text.slice(startsAt - 1, endsAt + 1) === '(0)';
    return { digits: isTrunkZero ? '' : digits, startsAt, endsAt, isGlued };
  });
}

const isLoose = (group?: Group) => group !== undefined && group.digits.length <= MAX_LOOSE_DIGITS;

/** The last group that can belong to a number which begins with the group `first`. */
function lastOfRun(text: string, groups: readonly Group[], first: number) {
  const { digits, startsAt } = groups[first] as Group;
  if (!ANNOUNCED.test(digits)) return /[a-z$£€¥#]/i.test(text[startsAt - 1] ?? '') ? first - 1 : first;
  let length = digits.length;
  let last = first;
  for (let next = first + 1; groups[next]?.isGlued; next += 1) {
    length += groups[next]?.digits.length || 1;
    if (length > MAX_DIGITS) break;
    last = next;
  }
  return last;
}

/** The numbers in a text with the form in which a person knows them. Fails on a text with too many candidates. */
export const numbersFromText = (text: string) =>
  findNumbers(text).map(({ e164 }) => ({ e164, display: normaliseGB(e164)?.display ?? e164 }));
