import type { TextKey } from '#/i18n';

/** What is wrong with a typed date of birth, as the text to show; null for a real date in the past. */
export function dateOfBirthFault(text: string, now: number): TextKey | null {
  const parts = /^(\d{4})-(\d\d)-(\d\d)$/.exec(text);
  if (!parts) return 'dobGate.please_enter_your_date_of';
  const [, year, month, day] = parts.map(Number) as [number, number, number, number];
  const date = new Date(0);
  date.setUTCFullYear(year, month - 1, day);
  // A day past the month's end runs over into the next one.
  if (date.getUTCMonth() !== month - 1 || date.getUTCDate() !== day) return 'dobGate.that_date_of_birth_isnt';
  return date.getTime() > now ? 'dobGate.date_of_birth_cant_be' : null;
}
