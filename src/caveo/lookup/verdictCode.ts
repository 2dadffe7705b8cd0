/** Position i stands for bit i of a verdict code: a name, once given its place, never moves. */
export const RED_FLAG_CATEGORIES = [
  'time_waster',
  'aggressive_threatening',
  'robbery_theft',
  'violence_assault',
  'refused_to_pay',
  'disrespected_boundaries',
  'attempted_remove_protection',
  'stalking_harassment',
  'fake_identity',
  'underage_concern',
  'other',
] as const;

/** What the client reports say of one phone number. */
export interface LookupVerdict {
  flagged: boolean;
  /** How many reports there are. */
  count: number;
  categories: string[];
}

/** Reads a verdict code: four hexadecimal digits of report count, four of category bits. */
export function decodeResult(code: unknown): LookupVerdict | null {
  if (typeof code !== 'string' || !/^[\da-f]{8}$/i.test(code)) return null;
  const count = Number.parseInt(code.slice(0, 4), 16);
  const mask = Number.parseInt(code.slice(4), 16);
  return { flagged: count > 0, count, categories: RED_FLAG_CATEGORIES.filter((_, bit) => mask & (1 << bit)) };
}
