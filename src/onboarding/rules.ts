import type { TextKey } from '#/i18n';

/** What a page has to tell: a text of the dictionaries, or one that is the same in every language. */
export interface Message {
  key?: TextKey;
  text?: string;
}

const EMAIL = /^\S+@\S+\.\S+$/;
const DATE = /^\d{4}-\d{2}-\d{2}$/;

export const PASSWORD_MIN = 8;

/** Checks only the form; a code or a link confirms the address. */
export const isEmail = (typed: string): boolean => EMAIL.test(typed.trim());
export const isDateShape = (typed: string): boolean => DATE.test(typed);
