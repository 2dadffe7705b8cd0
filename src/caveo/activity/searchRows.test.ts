/*
 * Pins how a search history becomes list rows. Each row is reduced to a short string, so one
 * comparison covers the order, the headings and the state of the year bars.
 */
import { buildRows } from './searchRows';

/**
 * A time without a zone is read as local, and `buildRows` reads it back as local, so the months
 * hold wherever the tests run.
 */
const search = (createdAt: string) => ({
  type: 'phone',
  valueNormalized: '447700900123',
  createdAt: new Date(createdAt).toISOString(),
  outcome: 'clear',
  reportCount: 0,
});

const entries = [
  '2027-03-20T12:00',
  '2027-03-02T12:00',
  '2027-01-31T12:00',
  '2026-12-31T12:00',
  '2026-02-01T12:00',
].map(search);

/**
 * The year is passed in, so the expected rows don't depend on today's date.
 */
const shown = (openYears: number[], thisYear = 2027) =>
  buildRows(entries, new Set(openYears), thisYear).map((row) => {
    if (row.kind === 'month') return row.label;
    return row.kind === 'year' ? `${row.year} (${row.count}) ${row.expanded ? 'open' : 'closed'}` : '-';
  });

test('this year stands under its months, an earlier one behind a bar that opens', () => {
  const now = ['March 2027', '-', '-', 'January 2027', '-'];
  expect(shown([])).toEqual([...now, '2026 (2) closed']);
  expect(shown([2026])).toEqual([...now, '2026 (2) open', 'December 2026', '-', 'February 2026', '-']);
});

test('a new year closes the last one', () => {
  expect(shown([], 2028)).toEqual(['2027 (3) closed', '2026 (2) closed']);
});
