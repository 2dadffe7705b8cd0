import { CURRENCIES, type ListingRate } from '../listing/listing';

/** A rate as it is typed. */
export interface RateRow {
  key: number;
  label: string;
  incall: string;
  outcall: string;
}

export interface RateTable {
  rows: readonly RateRow[];
  /** One for all rows. */
  currency: string;
}

export const SYMBOLS: Record<string, string> = { GBP: '£', EUR: '€', USD: '$' };

export function tableOf(rates: readonly ListingRate[]): RateTable {
  const text = (amount: number | null) => (amount === null ? '' : String(amount));
  return {
    rows: rates.map(({ label, incallAmount, outcallAmount }, key) => ({
      key,
      label,
      incall: text(incallAmount),
      outcall: text(outcallAmount),
    })),
    currency: CURRENCIES.find((currency) => currency === rates[0]?.currency) ?? 'GBP',
  };
}

/** The rows with those that were changed in their places, and new ones behind them. */
export const withChanged = (rows: readonly RateRow[], changed: readonly RateRow[]): RateRow[] => [
  ...new Map([...rows, ...changed].map((row) => [row.key, row])).values(),
];

export const newRow = (usedKeys: readonly number[]): RateRow => ({
  key: Math.max(-1, ...usedKeys) + 1,
  label: '',
  incall: '',
  outcall: '',
});

/** Two prices in one field, such as "150-200". */
const SEVERAL = /\d\D*[^\d\s.,'’]\D*\d/;

/**
 * The whole amount that a text names, or null. A point or a comma before three figures parts the thousands, before any
 * other number of them the pence: "1,200" is not 1.2, and "12,50" is not 1250.
 */
export function readAmount(text: string): number | null {
  if (SEVERAL.test(text)) return null;
  const figures = text
    .replace(/[^\d.,]/g, '')
    .replace(/[.,](?=\d{3}(?!\d))/g, '')
    .replace(',', '.');
  const amount = /\d/.test(figures) ? Number(figures) : Number.NaN;
  return Number.isNaN(amount) ? null : Math.round(amount);
}

export const ratesOf = ({ rows, currency }: RateTable): ListingRate[] =>
  rows.map(({ label, incall, outcall }, position) => ({
    label,
    incallAmount: readAmount(incall),
    outcallAmount: readAmount(outcall),
    currency,
    position,
  }));

/** The prices of a row that are typed and name no amount. Saving without them would take away those that visitors see. */
export const unreadablePrices = (row: RateRow) =>
  (['incall', 'outcall'] as const).filter((place) => row[place].trim() !== '' && readAmount(row[place]) === null);

/** Whether anything was typed into a row. */
export const isBegun = ({ label, incall, outcall }: RateRow): boolean => `${label}${incall}${outcall}`.trim() !== '';
