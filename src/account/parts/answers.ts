import { idOf, recordsIn } from '#/api/records';

/** The entries of an answer's list that have an id. Throws when there is no list. */
export function withId<Entry extends { id: string }>(list: unknown): Entry[] {
  if (!Array.isArray(list)) throw new Error('The answer holds no list.');
  return recordsIn<Entry>(list)
    .map((entry) => ({ ...entry, id: idOf(entry.id) }))
    .filter(({ id }) => id !== '');
}
