import { credentials } from './credentials';
import { bytesToHex, sha256, utf8ToBytes } from './crypto';
import { fileStore } from './fileStore';
import { CACHE, FILES, type Owner, type Rows, SECRETS, VALUES, type ValueName } from './kept';
import { cacheEntries } from './leftovers';
import { storage } from './storage';

/** What a name says: the owner in its row, if there is one, and the hash of the id in it. */
interface Kept {
  owner?: Owner;
  user?: string;
}

const hashes = new Map<string, string>();

/** Names a user where her id would be a trace of her. Thousands of names may hold the same id, so it is remembered. */
export function hashOfId(userId: string): string {
  const hash = hashes.get(userId) ?? bytesToHex(sha256(utf8ToBytes(userId))).slice(0, 16);
  hashes.set(userId, hash);
  return hash;
}

function readerOf(rows: Rows) {
  const patterns = Object.entries(rows).map(([row, owner]) => {
    const text = row
      .replaceAll('.', '\\.')
      .replace('*', '.*')
      .replace('{id}', '(.+?)')
      .replace('{hash}', '([0-9a-f]{16})');
    const [start = ''] = row.split(/[{*]/);
    return { owner, start, pattern: new RegExp(`^${text}$`, 's'), isHashed: row.includes('{hash}') };
  });
  return (name: string): Kept => {
    for (const { owner, start, pattern, isHashed } of patterns) {
      // Thousands of names are read at a start, and a phone is slow with patterns.
      const match = name.startsWith(start) && pattern.exec(name);
      if (match) return { owner, user: match[1] && !isHashed ? hashOfId(match[1]) : match[1] };
    }
    return {};
  };
}

export const readValue = readerOf(VALUES);
const PLACES = [
  { read: readValue, store: storage },
  { read: readerOf(SECRETS), store: credentials },
  { read: readerOf(FILES), store: fileStore },
  { read: readerOf(CACHE), store: cacheEntries },
];

/** Waits for all, and fails with the first failure. */
async function all(works: Promise<unknown>[]): Promise<void> {
  for (const result of await Promise.allSettled(works)) if (result.status === 'rejected') throw result.reason;
}

/** A store that fails does not keep the others from being cleared. */
const removeWhere = (isOver: (kept: Kept) => boolean) =>
  all(
    PLACES.map(async ({ read, store }) => {
      const names = await store.names();
      await all(names.filter((name) => isOver(read(name))).map((name) => store.remove(name)));
    }),
  );

interface Mark {
  name: string;
  /** The user's hash. The messenger may know her by another id, whose hash is the value of a deletion's mark. */
  users: unknown[];
}

/** Marks of users whose account, or whose messages, are to be erased from this phone. */
async function marks(kind: 'deletion' | 'wipeUnfinished'): Promise<Mark[]> {
  const names = (await storage.names()).filter((name) => name.startsWith(`${kind}.`)) as ValueName[];
  return Promise.all(names.map(async (name) => ({ name, users: [readValue(name).user, await storage.get(name)] })));
}

/** A value without an id is of whoever used the app last. */
const isMarked = (found: Mark[], user: string | undefined) =>
  user ? found.some(({ users }) => users.includes(user)) : found.length > 0;

/**
 * Deletes what may not outlive its owner: everything of a session that is over, and what is left of deleted accounts and
 * wiped messages. What this user has at present stays.
 *
 * `isStart`: since the app was started, nothing has written for anybody else.
 */
export async function sweep(userId: string | null, isStart = false): Promise<void> {
  const present = userId ? hashOfId(userId) : undefined;
  const [deleted = [], wiped = []] = await Promise.all(
    (['deletion', 'wipeUnfinished'] as const).map(async (kind) => {
      // Without the marks, the rest is cleared all the same.
      const found = await marks(kind).catch(() => []);
      return found.filter(({ users }) => !users.includes(present));
    }),
  );
  await removeWhere(({ owner, user = present }) => {
    if (owner === 'session') return !present || user !== present;
    if (owner === 'account') return isMarked(deleted, user);
    if (owner === 'messages') return isMarked([...deleted, ...wiped], user);
    return owner === 'moment';
  });
  if (!isStart) return;
  await all(deleted.map(({ name }) => storage.remove(name)));
  if (!present && deleted.length > 0) await forgetMessagesKey();
}

/** With the last record and file of the messenger, the key that sealed them goes. Once in use, it is held in memory. */
async function forgetMessagesKey() {
  const [names, files] = await Promise.all([storage.names(), fileStore.names()]);
  if (files.length > 0 || names.some((name) => name.startsWith('sec:'))) return;
  await credentials.remove('messages.datakey.v1');
  await storage.compact();
}

/** Completes the wipes that were interrupted. Nobody may read messages before. */
export async function finishWipes(userId: string | null): Promise<void> {
  const wiped = await marks('wipeUnfinished');
  if (wiped.length === 0) return;
  const present = userId ? hashOfId(userId) : undefined;
  await removeWhere(({ owner, user = present }) => owner === 'messages' && isMarked(wiped, user));
  await all(wiped.map(({ name }) => storage.remove(name)));
}

const deletionOf = (userId: string) => `deletion.${hashOfId(userId)}` as const;

/** From now on the end of the session, or the next start without one, erases everything of this account. */
export async function markDeletion(userId: string): Promise<void> {
  const messengerId = await storage.get('messagesUser');
  await storage.set(deletionOf(userId), hashOfId(messengerId ?? userId));
}

/** The account is still there. */
export const unmarkDeletion = async (userId: string): Promise<void> => storage.remove(deletionOf(userId));
