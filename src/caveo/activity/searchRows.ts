/*
 * Turns a flat search history into the rows of a list. Entries are first gathered by year; then
 * each year adds a bar, its month groups, or both, to one shared array. The order of the entries
 * is kept and nothing is sorted here, so they should arrive newest first.
 */
import type { SearchLogEntry } from '../client';
import { monthLabel } from '../dates';

export type HistoryRow =
  | { kind: 'month'; key: string; label: string }
  | { kind: 'year'; key: string; year: number; count: number; expanded: boolean }
  | { kind: 'item'; key: string; entry: SearchLogEntry };

/** This year's searches under their months; each earlier year as one bar that opens. */
export function buildRows(
  entries: readonly SearchLogEntry[],
  openYears: ReadonlySet<number>,
  thisYear = new Date().getFullYear(),
): HistoryRow[] {
  // A Map yields its keys in the order they were first set, so the years come out as the entries
  // named them.
  const years = new Map<number, SearchLogEntry[]>();
  for (const entry of entries) {
    // An entry without a readable date stands among the newest.
    const year = new Date(entry.createdAt).getFullYear() || thisYear;
    const sameYear = years.get(year);
    if (sameYear) sameYear.push(entry);
    else years.set(year, [entry]);
  }

  const rows: HistoryRow[] = [];
  for (const [year, ofYear] of years) {
    const expanded = year === thisYear || openYears.has(year);
    // Counts the entries even when the bar is closed: two searches of 2026, seen in 2027, give a
    // bar with count 2.
    if (year !== thisYear) rows.push({ kind: 'year', key: `year-${year}`, year, count: ofYear.length, expanded });
    if (expanded) pushMonthGroups(rows, ofYear);
  }
  return rows;
}

function pushMonthGroups(rows: HistoryRow[], entries: readonly SearchLogEntry[]) {
  let previous = '';
  for (const entry of entries) {
    const date = new Date(entry.createdAt);
    // Compared with the entry before it, so a heading appears where the month changes. `getMonth`
    // starts at 0: March 2027 gives `month-2027-2`.
    const key = `month-${date.getFullYear()}-${date.getMonth()}`;
    if (key !== previous && !Number.isNaN(date.getTime())) rows.push({ kind: 'month', key, label: monthLabel(date) });
    previous = key;
    rows.push({ kind: 'item', key: `item-${entry.type}-${entry.valueNormalized}-${entry.createdAt}`, entry });
  }
}
