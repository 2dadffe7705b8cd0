// Fields of an unexpected type read as empty, and what is no record is left out of a list: one odd entry in an answer
// must not take a whole page away.

export type Wire = Record<string, unknown>;

export const isRecord = (value: unknown): value is Wire =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export const recordsIn = <Item = Wire>(list: unknown): Item[] =>
  (Array.isArray(list) ? list.filter(isRecord) : []) as Item[];

export const textOf = (value: unknown): string => (typeof value === 'string' ? value : '');

export const textsIn = (list: unknown): string[] => (Array.isArray(list) ? list.filter(textOf) : []);

/** An id as a back end names it. It goes back in a body as it came; keys, paths and comparisons take its text. */
export type SentId = string | number;

/** The text of an id: a back end may count its records in numbers. Empty for anything else. */
export const idOf = (value: unknown): string => (typeof value === 'number' ? String(value) : textOf(value));

/** The record without those of the named fields that are no texts: drawing anything else ends the app. */
export function withTexts<Answer extends object>(answer: Answer, ...names: (keyof Answer)[]): Answer {
  const odd = names.filter((name) => typeof answer[name] !== 'string');
  return { ...answer, ...Object.fromEntries(odd.map((name) => [name, undefined])) };
}
