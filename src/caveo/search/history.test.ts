import { leaveSession } from '#/api/signOut';
import { wait } from '#/base/wait';
import { storage } from '#/platform/storage';
import { filedFlags, noteFiledFlag } from '../filedFlags';
import { createSearchHistory, SEARCH_HISTORY_KEY, type SearchHistoryEntry, verdictOf } from './history';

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
  for (let index = 0; index < 11; index += 1) await history.add(entry(`n${index}`), 0);
  await history.add(entry('n5', 'phone', 3), 0);
  await history.add(entry('n5', 'username'), 0);
  expect(values(history)).toEqual(['n5', 'n5', 'n10', 'n9', 'n8', 'n7', 'n6', 'n4', 'n3', 'n2']);
  expect(await stored()).toEqual(history.get());
});

test('a search that ends before the store has answered loses nothing', async () => {
  await storage.set(SEARCH_HISTORY_KEY, JSON.stringify([entry('old')]));
  const history = createSearchHistory();
  await Promise.all([history.add(entry('a'), 0), history.add(entry('b'), 0)]);
  expect(values(history)).toEqual(['b', 'a', 'old']);
});

test.each([['not JSON'], ['{"type":"phone"}'], ['null']])('reads %j as no history', async (text) => {
  await storage.set(SEARCH_HISTORY_KEY, text);
  const history = createSearchHistory();
  await history.add(entry('a'), 0);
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
  await history.add(entry('late'), 0);
  expect(await stored()).toBeNull();
});

test('"Nothing reported" stands beside a search for an hour, until a flag of her own or the end of the app', async () => {
  const HOUR = 3600000;
  const asked = Date.now();
  const verdict = (typed: string, now = asked + 1) => verdictOf(entry(typed), now, filedFlags.get());
  await storage.set(SEARCH_HISTORY_KEY, JSON.stringify([entry('07700 900999')]));
  const history = createSearchHistory();
  await history.add(entry('07700 900123'), asked);
  await history.add(entry('07700 900456'), asked);
  expect(verdict('07700 900999')).toBeNull();
  expect([verdict('07700 900123', asked + HOUR - 1), verdict('07700 900123', asked + HOUR)]).toEqual(['clear', null]);
  noteFiledFlag({ type: 'phone', value: '+44 7700-900123' });
  expect([verdict('07700 900123'), verdict('07700 900456')]).toEqual([null, 'clear']);
  // The search for him that follows may fail.
  history.ask({ type: 'phone', value: '+447700900456' });
  expect(verdict('07700 900456')).toBeNull();
  // A warning never grows old.
  expect(verdictOf(entry('07700 900123', 'phone', 2), asked + 99 * HOUR, [])).toBe('flagged');
});
