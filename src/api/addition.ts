import { ApiError } from './http';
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
  let hasLeft = false;
  return {
    isSilent: true,
    async send() {
      known ??= await idsBefore(entry.list);
      hasLeft = true;
      return entry.send();
    },
    async find() {
      if (!hasLeft) return false;
      if (!known) throw new Error('the list could not be read before');
      const added = (await entry.list()).find(({ id }) => !known?.has(id));
      return added ? entry.answerFrom(added) : false;
    },
  };
}

/** A list that the back end cannot give keeps nobody from adding to it. Without a connection nothing is sent. */
async function idsBefore(list: () => Promise<readonly { id: string }[]>): Promise<ReadonlySet<string> | undefined> {
  try {
    return new Set((await list()).map(({ id }) => id));
  } catch (error) {
    if (error instanceof ApiError && error.status >= 500) return undefined;
    throw error;
  }
}
