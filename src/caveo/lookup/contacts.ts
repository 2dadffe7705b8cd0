import { daysBetween } from '#/base/days';
import type { TextKey } from '#/i18n';
import { recentContactNumbers } from '#/platform/native/phoneHistory';
import { lookupAll } from './gateway';
import { normaliseGB } from './numbers';
import type { LookupVerdict } from './verdictCode';

/** One number of a checked list. */
export interface ContactCheckRow {
  e164: string;
  /** As people in the United Kingdom write it. */
  display: string;
  /** How and when it was last in touch; missing where that is unknown. */
  kind?: string;
  at?: number;
  verdict: LookupVerdict;
}

/** The verdicts on different numbers, in the order of `sortRows`; fails unless there is one on each. */
export async function checkNumbers(numbers: readonly Omit<ContactCheckRow, 'verdict'>[]): Promise<ContactCheckRow[]> {
  const verdicts = await lookupAll(numbers.map(({ e164 }) => e164));
  return sortRows(numbers.map((number) => ({ ...number, verdict: verdicts.get(number.e164) as LookupVerdict })));
}

/** Checks every number that called or texted this phone in the last 30 days. Nothing of it is kept. */
export async function checkRecentContacts(): Promise<{ rows: ContactCheckRow[]; total: number }> {
  const latest = new Map<string, Omit<ContactCheckRow, 'verdict'> & { at: number }>();
  for (const { number, kind, at } of await recentContactNumbers()) {
    const known = normaliseGB(number);
    if (!known) continue;
    const before = latest.get(known.e164);
    if (!before || at > before.at) latest.set(known.e164, { ...known, kind, at });
  }
  const rows = await checkNumbers([...latest.values()]);
  return { rows, total: rows.length };
}

/** Flagged numbers first, then the latest contact. */
export const sortRows = (rows: readonly ContactCheckRow[]): ContactCheckRow[] =>
  [...rows].sort((a, b) => Number(b.verdict.flagged) - Number(a.verdict.flagged) || (b.at ?? 0) - (a.at ?? 0));

const MINUTE_MS = 60000;

/** How long ago a contact was, as the key of a text and its count. */
export function contactTimeKey(at: number, now: number): { key: TextKey; count: number } {
  const minutes = Math.floor(Math.max(0, now - at) / MINUTE_MS);
  if (minutes < 1) return { key: 'caveoCheck.time.just_now', count: 0 };
  if (minutes < 60) return { key: 'caveoCheck.time.min_ago', count: minutes };
  const days = daysBetween(at, now);
  if (days === 0) return { key: 'caveoCheck.time.hr_ago', count: Math.floor(minutes / 60) };
  if (days === 1) return { key: 'caveoCheck.time.yesterday', count: 0 };
  return { key: 'caveoCheck.time.days_ago', count: days };
}
