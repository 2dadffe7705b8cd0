import { parseJson } from '#/api/http';
import { ignoreFailure } from '#/base/inBackground';
import { storage } from '#/platform/storage';

const KEY = 'ovelo.dismissedPosts.v1';

async function read(): Promise<Set<string>> {
  const stored = parseJson((await storage.get(KEY)) ?? '');
  return new Set(Array.isArray(stored) ? stored.filter((id) => typeof id === 'string') : []);
}

/** The member's own stories that were cleared from the list on this phone. */
export const getDismissedPosts = () => read().catch(() => new Set<string>());

/** Writes run one after the other: each adds to what the one before it has stored. */
let lastWrite: Promise<void> = Promise.resolve();

export function dismissPost(postId: string): Promise<void> {
  lastWrite = lastWrite
    .then(async () => storage.set(KEY, JSON.stringify([...(await read()).add(postId)])))
    // After a failed write the story is shown again on the next visit.
    .catch(ignoreFailure);
  return lastWrite;
}
