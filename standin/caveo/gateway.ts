import { fields } from '../body.ts';
import { type Routes, refuse } from '../http.ts';
import { normalise } from './records.ts';
import type { Reports } from './reports.ts';
import { RED_CATEGORIES } from './stories.ts';

const MOST_NUMBERS = 50;
const hex = (value: number) => value.toString(16).padStart(4, '0');

/** Answers batches of phone numbers. Callers need only the app key and stay anonymous. */
export const gatewayRoutes = (reports: Reports): Routes => ({
  'POST /gateway': (call) => {
    const key = process.env.EXPO_PUBLIC_LOOKUP_APP_KEY;
    if (!key || call.headers['x-app-key'] !== key) refuse(401, 'APP_KEY', 'Unknown app.');
    const { numbers } = fields(call);
    if (!Array.isArray(numbers) || numbers.length > MOST_NUMBERS) {
      return refuse(400, 'VALIDATION_ERROR', `Up to ${MOST_NUMBERS} numbers are expected.`);
    }
    return { results: numbers.map((number) => verdictOn(String(number), reports)) };
  },
});

/** Four hexadecimal digits of report count and four of category bits; null for what is no number. */
function verdictOn(number: string, reports: Reports): string | null {
  if (!/^\+\d{7,15}$/.test(number)) return null;
  const warnings = reports.about('phone', normalise('phone', number)).filter(({ flagType }) => flagType === 'red');
  const told = new Set(warnings.map(({ category }) => category));
  const mask = RED_CATEGORIES.reduce((bits, { slug }, bit) => (told.has(slug) ? bits | (1 << bit) : bits), 0);
  return hex(Math.min(0xffff, warnings.length)) + hex(mask);
}
