import { MINUTE } from '../clock.ts';

/** Ten digits or more, with blanks, dots, hyphens or brackets between them. */
export const holdsPhoneNumber = (text: string) => /(?:\d[\s().-]{0,2}){10}/.test(text);

/** The same text sent again within this time is a repeat after a lost answer. */
const REPEAT_WITHIN = 10 * MINUTE;

export const repeatOf = <Text extends { createdAt: number }>(
  texts: Text[],
  isSame: (text: Text) => boolean,
  now: number,
) => texts.find((text) => text.createdAt > now - REPEAT_WITHIN && isSame(text));
