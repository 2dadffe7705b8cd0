/** The entries of an answer's list that have an id. Throws when there is no list. */
export function withId<Entry extends { id: string }>(list: unknown): Entry[] {
  if (!Array.isArray(list)) throw new Error('The answer holds no list.');
  return list.filter((entry) => typeof entry?.id === 'string');
}

/** The record without those of the named fields that are no texts: drawing anything else ends the app. */
export function withTexts<Answer extends object>(answer: Answer, ...names: (keyof Answer)[]): Answer {
  const odd = names.filter((name) => typeof answer[name] !== 'string');
  return { ...answer, ...Object.fromEntries(odd.map((name) => [name, undefined])) };
}
