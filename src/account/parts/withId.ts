/** The entries of a list that can be told apart. What is no list stands for an answer that cannot be read. */
export function withId<Entry extends { id: string }>(list: unknown): Entry[] {
  if (!Array.isArray(list)) throw new Error('The answer holds no list.');
  return list.filter((entry) => typeof entry?.id === 'string');
}
