import type { TextKey } from '#/i18n';

export { isEmail } from '#/ui/emailAddress';

/** What a page has to tell: a text of the dictionaries, or one that is the same in every language. */
export interface Message {
  key?: TextKey;
  text?: string;
}

const DATE = /^\d{4}-\d{2}-\d{2}$/;

export const PASSWORD_MIN = 8;

export const isDateShape = (typed: string): boolean => DATE.test(typed);
