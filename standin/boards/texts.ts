import { MINUTE } from '../clock.ts';

/** Ten figures or more, however they are parted. */
export const holdsPhoneNumber = (text: string) => /(?:\d[\s().-]{0,2}){10}/.test(text);

/** A phone that got no answer sends its text once more. */
const REPEAT_WITHIN = 10 * MINUTE;

export const repeatOf = <Text extends { createdAt: number }>(
  texts: Text[],
  isSame: (text: Text) => boolean,
  now: number,
) => texts.find((text) => text.createdAt > now - REPEAT_WITHIN && isSame(text));
