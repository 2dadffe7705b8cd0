import { localeOf, type TextKey, type Translate } from '#/i18n';
import { type NewShout, SHOUT_TYPES, type ShoutType } from './client';

export const TYPE_LABEL: Record<ShoutType, TextKey> = {
  stay: 'shoutType.stay',
  partner: 'shoutType.partner',
  ask: 'shoutType.ask',
};

export const FILTERS = ['all', ...SHOUT_TYPES] as const;
export type Filter = (typeof FILTERS)[number];

export interface GuardrailHit {
  code: string;
  /** A shout cannot be sent while such a rule matches; the others only warn. */
  blocking: boolean;
  message: string;
}

interface GuardrailRule extends GuardrailHit {
  test: RegExp;
}

/** What does not belong on a board that every member reads. The warning stands last. */
const GUARDRAIL_RULES: readonly GuardrailRule[] = [
  {
    code: 'money',
    test: /(?:[£$€]\s?\d)|(?:\d+\s?(?:quid|pounds?))|(?:\d[\d,.]*\s*(?:a|per)?\s*(?:month|week|hour|night|pcm|ph|pw))/i,
    blocking: true,
    message: 'No money in shouts. Sort the terms in Messages, where nobody else can read them.',
  },
  {
    code: 'postcode',
    test: /\b[A-Z]{1,2}\d[A-Z\d]?\s*\d[A-Z]{2}\b/i,
    blocking: true,
    message: 'No postcodes. Give the town here, and share the exact address in Messages.',
  },
  {
    code: 'phone',
    test: /(?:\+?44|0)\s?\d(?:[\s-]?\d){8,10}/,
    blocking: true,
    message: 'No phone numbers. Swap numbers in Messages, where nobody else can read them.',
  },
  {
    code: 'email',
    test: /[A-Z0-9._%+-]+@[A-Z0-9.-]+\.[A-Z]{2,}/i,
    blocking: true,
    message: 'No email addresses. Swap contact details in Messages, where nobody else can read them.',
  },
  {
    code: 'address',
    test: /\b\d{1,4}\s+[A-Za-z][A-Za-z\s]*\b(road|street|avenue|lane|close|drive|rd|st|ave)\b/i,
    blocking: false,
    message: 'That looks like a street address. A town is safer here; save the exact address for Messages.',
  },
];

export const checkGuardrails = (text: string): GuardrailHit[] =>
  GUARDRAIL_RULES.filter(({ test }) => test.test(text)).map(({ code, blocking, message }) => ({
    code,
    blocking,
    message,
  }));

export const whichCodes = (text: string) => checkGuardrails(text).map(({ code }) => code);

/** What is told of a poster beside the name. */
export const posterFacts = ({ area, timeOnShout }: { area?: string; timeOnShout?: string }) =>
  [area, timeOnShout].filter(Boolean).join(' · ');

const HOUR_MS = 3_600_000;
const DAY_MS = 24 * HOUR_MS;

export function formatRemaining(expiresAt: number | null | undefined, t: Translate, now = Date.now()): string {
  if (typeof expiresAt !== 'number' || expiresAt === 0) return '';
  const left = expiresAt - now;
  if (left <= 0) return t('shout.ending_now');
  return left < DAY_MS
    ? t('shout.hours_left', { count: Math.max(1, Math.round(left / HOUR_MS)) })
    : t('shout.days_left', { count: Math.max(1, Math.round(left / DAY_MS)) });
}

/** When a shout comes down. The weekday is named only where there is more than a day left. */
export function timeText(expiresAt: number | null | undefined, t: Translate, lang: string, now = Date.now()): string {
  const remaining = formatRemaining(expiresAt, t, now);
  if (!remaining || !expiresAt || expiresAt - now < DAY_MS) return remaining;
  const weekday = new Date(expiresAt).toLocaleDateString(localeOf(lang), { weekday: 'long' });
  return t('shoutPost.comes_down', { weekday, remaining });
}

export const LONGEST_HEADLINE = 60;
export const LONGEST_NOTE = 240;
export const LONGEST_ANSWER = 1000;

export interface ShoutDraft {
  type: ShoutType;
  headline: string;
  note: string;
  /** false for "I need somewhere", null while neither is chosen. */
  offering: boolean | null;
  /** The codes of every guardrail that has matched since the draft was begun, in the order of their first match. */
  codesSeen: readonly string[];
  /** Why the shout that this one began as a copy of was not put up. */
  rejectionReason?: string;
}

export const EMPTY_DRAFT: ShoutDraft = { type: 'stay', headline: '', note: '', offering: null, codesSeen: [] };

/** The text that the guardrails check. A match may reach from the headline into the note. */
export const textOf = ({ headline, note }: Pick<ShoutDraft, 'headline' | 'note'>) => `${headline}\n${note}`;

export function changeDraft(draft: ShoutDraft, changes: Partial<ShoutDraft>): ShoutDraft {
  const next = { ...draft, ...changes };
  return { ...next, codesSeen: [...new Set([...next.codesSeen, ...whichCodes(textOf(next))])] };
}

export const isEntered = ({ headline, note, offering }: ShoutDraft) =>
  headline.trim() !== '' || note.trim() !== '' || offering !== null;

/** Why a draft cannot be sent, or null. */
export function validate(draft: ShoutDraft): string | null {
  const headline = draft.headline.trim();
  if (!headline) return 'A headline is needed.';
  if (headline.length > LONGEST_HEADLINE) return 'The headline is a little long.';
  const blocked = checkGuardrails(textOf(draft)).find(({ blocking }) => blocking);
  if (blocked) return blocked.message;
  return draft.type === 'stay' && draft.offering === null ? 'Choose need or have.' : null;
}

export function newShoutOf(draft: ShoutDraft): NewShout {
  const { type, offering, codesSeen } = draft;
  const note = draft.note.trim();
  const left = whichCodes(textOf(draft));
  return {
    type,
    headline: draft.headline.trim(),
    ...(note && { note }),
    offering: type === 'stay' ? offering : null,
    flags: codesSeen.map((code) => ({ code, removedBeforeSending: !left.includes(code) })),
  };
}
