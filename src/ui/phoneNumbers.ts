/** Phone numbers as people in the United Kingdom type them. No default country is ever added. */

const FOREIGN_DIGIT = /[０-９٠-٩۰-۹๐-๙]/g;
/** Many programs put these around a text that is copied. */
const INVISIBLE = /[\u00ad\u200b-\u200f\u202a-\u202e\u2060-\u2069\ufeff]/g;

export const withoutInvisibleMarks = (text: string): string => text.replace(INVISIBLE, '');

/** Every digit keeps its position. Keyboards with wide digits have a wide plus sign, too. */
export const withPlainDigits = (text: string): string =>
  text.replace(FOREIGN_DIGIT, (digit) => String(digit.charCodeAt(0) & 0xf)).replaceAll('＋', '+');

/** What a field for a number holds of a text that is typed or pasted into it. */
export const enteredNumber = (text: string): string => withPlainDigits(withoutInvisibleMarks(text));

/** One form for a typed number: UK mobiles as "+447…", anything else only cleaned of separators. */
export function normalisePhone(typed: string): string {
  const number = typed
    .trim()
    .replaceAll('(0)', '')
    .replace(/[\s\-().]/g, '')
    .replace(/^00/, '+')
    .replace(/^\+440/, '+44');
  if (/^07\d{9}$/.test(number)) return `+44${number.slice(1)}`;
  if (/^447\d{9}$/.test(number)) return `+${number}`;
  return number;
}

export const isValidPhoneNumberShape = (typed: string): boolean => /^\+?[\d\s-]+$/.test(typed.trim());

/** Only the first characters of a number, for a screen that others may see. */
export const maskPhoneForDisplay = (number: string): string => `${number.replace(/^44/, '0').slice(0, 5)} ••• •••`;
