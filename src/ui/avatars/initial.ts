const INITIAL_COLOURS = ['#c9a227', '#8e44ad', '#2980b9', '#16a085', '#d35400', '#7f8c8d'] as const;

/** One character as a person sees it: a flag, or a sign with its accents, skin tone and joined parts. */
const FIRST_CHARACTER = /^(?:[\u{1F1E6}-\u{1F1FF}]{2}|.(?:[\u0300-\u036F\uFE0F\u{1F3FB}-\u{1F3FF}]|\u200D.)*)/su;

export const initialOf = (name: string): string => (FIRST_CHARACTER.exec(name.trim())?.[0] ?? '?').toUpperCase();

/** One name always has the same colour. */
export function initialColour(name: string): string {
  let hash = 0;
  for (const unit of (name || '?').split('')) hash = (Math.imul(hash, 31) + unit.charCodeAt(0)) >>> 0;
  return INITIAL_COLOURS[hash % INITIAL_COLOURS.length] ?? INITIAL_COLOURS[0];
}
