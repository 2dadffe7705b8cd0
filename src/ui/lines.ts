/** The text with its last two words held together, so that no line has only one. */
export const withoutLoneWord = (text: string): string => text.replace(/ (\S+)$/, '\u00a0$1');
