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

export const newRow = (rows: readonly RateRow[]): RateRow => ({
  key: Math.max(-1, ...rows.map(({ key }) => key)) + 1,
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

/** A typed price that is none. Saving without it would take the one away that visitors see. */
const isUnreadable = (price: string) => price.trim() !== '' && readAmount(price) === null;

export const hasUnreadablePrice = ({ incall, outcall }: RateRow): boolean => [incall, outcall].some(isUnreadable);

type Field = 'label' | 'incall' | 'outcall';

/** The fields that keep a row from being stored as it stands. A blank row lacks nothing: it is left out. */
export function faultsOf({ label, incall, outcall }: RateRow): Field[] {
  if (`${label}${incall}${outcall}`.trim() === '') return [];
  const isPriced = readAmount(incall) !== null || readAmount(outcall) !== null;
  const isWrong = (price: string) => !isPriced || isUnreadable(price);
  return [
    ...(label.trim() === '' ? (['label'] as const) : []),
    ...(isWrong(incall) ? (['incall'] as const) : []),
    ...(isWrong(outcall) ? (['outcall'] as const) : []),
  ];
}
