/** Thai is written without spaces between its words, which are about four letters long. */
const THAI_LETTERS = /[\u0e01-\u0e4e]/g;
const LETTERS_IN_A_THAI_WORD = 4;

/** How many words a text has. For Thai it is an estimate: no phone can be asked where its words end. */
export function countWords(text: string): number {
  const pieces = text.split(/\s+/).filter(Boolean);
  return pieces.reduce((count, piece) => {
    const thai = piece.match(THAI_LETTERS)?.length ?? 0;
    return count + Math.max(1, Math.round(thai / LETTERS_IN_A_THAI_WORD));
  }, 0);
}
