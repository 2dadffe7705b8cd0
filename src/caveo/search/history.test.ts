import { leaveSession } from '#/api/sessionLeft';
import { wait } from '#/base/wait';
import { storage } from '#/platform/storage';
import { createSearchHistory, SEARCH_HISTORY_KEY, type SearchHistoryEntry } from './history';

const entry = (value: string, type: SearchHistoryEntry['type'] = 'phone', reportCount = 0): SearchHistoryEntry => ({
  type,
  value,
  outcome: reportCount > 0 ? 'flagged' : 'clear',
  reportCount,
});
const stored = async () => JSON.parse((await storage.get(SEARCH_HISTORY_KEY)) ?? 'null');
const values = (history: ReturnType<typeof createSearchHistory>) => history.get().map(({ value }) => value);

beforeEach(() => storage.remove(SEARCH_HISTORY_KEY));

test('keeps the last ten different searches, the newest first', async () => {
  const history = createSearchHistory();
  for (let index = 0; index < 11; index += 1) await history.add(entry(`n${index}`));
  await history.add(entry('n5', 'phone', 3));
  await history.add(entry('n5', 'username'));
  expect(values(history)).toEqual(['n5', 'n5', 'n10', 'n9', 'n8', 'n7', 'n6', 'n4', 'n3', 'n2']);
  expect(await stored()).toEqual(history.get());
});

test('a search that ends before the store has answered loses nothing', async () => {
  await storage.set(SEARCH_HISTORY_KEY, JSON.stringify([entry('old')]));
  const history = createSearchHistory();
  await Promise.all([history.add(entry('a')), history.add(entry('b'))]);
  expect(values(history)).toEqual(['b', 'a', 'old']);
});

test.each([['not JSON'], ['{"type":"phone"}'], ['null']])('reads %j as no history', async (text) => {
  await storage.set(SEARCH_HISTORY_KEY, text);
  const history = createSearchHistory();
  await history.add(entry('a'));
  expect(values(history)).toEqual(['a']);
});

test('drops unreadable entries from the store, and writes nothing more once the user has left', async () => {
  await storage.set(SEARCH_HISTORY_KEY, JSON.stringify([null, { type: 'phone' }, entry('kept')]));
  const history = createSearchHistory();
  await wait(5);
  expect(await stored()).toEqual([entry('kept')]);
  await leaveSession();
  await storage.remove(SEARCH_HISTORY_KEY);
  // The answer to a last search comes after its author has gone.
  await history.add(entry('late'));
  expect(await stored()).toBeNull();
});
