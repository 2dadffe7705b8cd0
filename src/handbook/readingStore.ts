import { parseJson } from '#/api/http';
import { onSessionLeft } from '#/api/sessionLeft';
import { storage } from '#/platform/storage';
import { type CodeDocument, type ReadingPosition, readDocument } from './documents';

const KINDS = ['doc', 'pos', 'read'] as const;

const keyOf = (kind: (typeof KINDS)[number], userId: string, docId: string) => `tc:${kind}:${userId}:${docId}` as const;
const lastKey = (userId: string) => `tc:last:${userId}` as const;

const clearings = new Map<string, number>();
let sessionsLeft = 0;
let lastWrite: Promise<unknown> = Promise.resolve();

onSessionLeft(() => {
  sessionsLeft += 1;
});

/** How often this user's entries have been cleared. What was begun before the last time is not written any more. */
export const clearingsOf = (userId: string): number => sessionsLeft + (clearings.get(userId) ?? 0);

/** One write after the other: a read mark adds to the set that the mark before it has written. */
function inTurn<Result>(userId: string, begunAt: number, write: () => Promise<Result>): Promise<Result> {
  const turn = lastWrite.then(() => {
    if (begunAt !== clearingsOf(userId)) throw new Error('The user has signed out.');
    return write();
  });
  // The caller gets the failure; the next write only waits for this one.
  lastWrite = turn.catch(() => {});
  return turn;
}

/** `begunAt`: the `clearingsOf` the user at the moment when the document was asked for. */
export const cacheDoc = (userId: string, document: CodeDocument, begunAt = clearingsOf(userId)): Promise<void> =>
  inTurn(userId, begunAt, () => storage.set(keyOf('doc', userId, document.id), JSON.stringify(document)));

export const getCachedDoc = async (userId: string, docId: string): Promise<CodeDocument | null> =>
  readDocument(parseJson((await storage.get(keyOf('doc', userId, docId))) ?? ''));

export async function cachedDocIds(userId: string): Promise<string[]> {
  const beginning = keyOf('doc', userId, '');
  return (await storage.names()).filter((key) => key.startsWith(beginning)).map((key) => key.slice(beginning.length));
}

export async function getPosition(userId: string, docId: string): Promise<number> {
  const index = Number.parseInt((await storage.get(keyOf('pos', userId, docId))) ?? '', 10);
  return Math.max(0, index || 0);
}

/** Keeps the place in the document, and that this is the document read last. */
export const setPosition = (userId: string, docId: string, index: number): Promise<void> =>
  inTurn(userId, clearingsOf(userId), async () => {
    await storage.set(keyOf('pos', userId, docId), String(index));
    await storage.set(lastKey(userId), JSON.stringify({ docId, index } satisfies ReadingPosition));
  });

export async function getLast(userId: string): Promise<ReadingPosition | null> {
  const last = parseJson((await storage.get(lastKey(userId))) ?? '') as Partial<ReadingPosition> | null;
  const { docId, index } = last ?? {};
  return typeof docId === 'string' && Number.isInteger(index) ? { docId, index: Math.max(0, Number(index)) } : null;
}

export async function getReadSet(userId: string, docId: string): Promise<ReadonlySet<number>> {
  const indexes = parseJson((await storage.get(keyOf('read', userId, docId))) ?? '');
  return new Set(Array.isArray(indexes) ? indexes.filter(Number.isInteger) : []);
}

/** Resolves to the document's read set with this section in it. */
export const markRead = (userId: string, docId: string, index: number): Promise<ReadonlySet<number>> =>
  inTurn(userId, clearingsOf(userId), async () => {
    const read = new Set(await getReadSet(userId, docId)).add(index);
    await storage.set(keyOf('read', userId, docId), JSON.stringify([...read]));
    return read;
  });

/** Removes everything kept for one user. Writes that were begun before are dropped. */
export function clearForUser(userId: string): Promise<void> {
  clearings.set(userId, (clearings.get(userId) ?? 0) + 1);
  const own = KINDS.map((kind) => keyOf(kind, userId, ''));
  return inTurn(userId, clearingsOf(userId), async () => {
    const keys = (await storage.names()).filter(
      (key) => key === lastKey(userId) || own.some((beginning) => key.startsWith(beginning)),
    );
    await Promise.all(keys.map(storage.remove));
  });
}
