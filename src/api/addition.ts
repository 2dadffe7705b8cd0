import type { Change } from './outcome';

interface Addition<Item, Answer> {
  /** Reads the entries among which the new one will be. */
  list(): Promise<readonly Item[]>;
  send(): Promise<Answer>;
  /** What the call would have answered. */
  answerFrom(entry: Item): Answer;
  /** The ids of the entries that are there before, where they are known. */
  known?: ReadonlySet<string>;
}

/**
 * A change that adds an entry to a list: it was made if there is one that was not there before. Keep the same change for
 * another attempt, since a new one would count what has arrived meanwhile as known.
 */
export function addition<Item extends { id: string }, Answer>(entry: Addition<Item, Answer>): Change<Answer> {
  let { known } = entry;
  return {
    isSilent: true,
    async send() {
      known ??= new Set((await entry.list()).map(({ id }) => id));
      return entry.send();
    },
    async find() {
      // Without them nothing was sent.
      if (!known) return false;
      const added = (await entry.list()).find(({ id }) => !known?.has(id));
      return added ? entry.answerFrom(added) : false;
    },
  };
}
