/*
 * Tests how messages that could not be opened are counted in a peer's rows, through expiry,
 * release, recovery and a restart. Each open() builds a new store and counter on the same phone,
 * so a second call within a test acts as a restart. The context has only the parts that the
 * counter uses, and the relay just lists what was acknowledged.
 */
import { createTestPhone } from '../core/testing';
import type { EngineContext } from './engineContext';
import { openChatStore } from './store/chatStore';
import { createUnreadable } from './unreadable';

const phone = createTestPhone();
const opened: { close(): Promise<void> }[] = [];

async function open() {
  const now = () => 1000;
  const store = await openChatStore(phone.store, 'me', now);
  opened.push(store);
  const acknowledged: string[] = [];
  const relay = { relayRecv: (id: string) => void acknowledged.push(id) };
  const context = { store, relay, now } as unknown as EngineContext;
  const unreadable = createUnreadable(context, { register() {} } as never);
  // Shows each row as kind and count, with 'lost' for a permanent one.
  const shown = () =>
    store.messages.rows('theo').map(({ system, count, permanent }) => `${permanent ? 'lost' : system} ${count}`);
  return { store, unreadable, acknowledged, shown };
}

beforeEach(() => phone.values.clear());
// Also closes stores of failed tests; splice empties the list for the next one.
afterEach(() => Promise.all(opened.splice(0).map((store) => store.close())));

test('messages that cannot be opened are counted until they have come again', async () => {
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  const { store, unreadable, acknowledged, shown } = await open();
  for (const frame of ['a', 'b', 'c']) unreadable.onUnreadable('theo', frame, true);
  // It is looked at again and again, and stays in its place.
  const before = store.messages.rows('theo');
  unreadable.onUnreadable('theo', 'b', true);
  // The same array, not just equal rows: a frame that is already kept must not rewrite the row.
  expect(store.messages.rows('theo')).toBe(before);
  expect(shown()).toEqual(['undecryptable 3']);
  unreadable.onExpired('a');
  // A frame that was never kept has no peer, so it leaves a warning in the log and changes no row.
  unreadable.onExpired('unknown');
  expect(shown()).toEqual(['lost 1', 'undecryptable 2']);

  unreadable.releaseKept('theo');
  // Frame 'a' expired and is no longer kept, so only 'b' and 'c' are acknowledged. The count stays
  // at 2, since neither message has come again yet.
  expect([acknowledged, shown()]).toEqual([
    ['b', 'c'],
    ['lost 1', 'undecryptable 2'],
  ]);
  // Recoveries lower the open count first, from 2 to 0; only the third one takes away the lost
  // row.
  const counts = [1, 2, 3].map(() => {
    unreadable.onRecovered('theo');
    return shown();
  });
  expect(counts).toEqual([['lost 1', 'undecryptable 1'], ['lost 1'], []]);
});

test('a restart neither forgets nor doubles what is missing', async () => {
  const before = await open();
  for (const frame of ['a', 'b']) before.unreadable.onUnreadable('theo', frame, true);
  await before.store.close();

  const { unreadable, shown } = await open();
  // The relay offers again what it keeps.
  for (const frame of ['a', 'b', 'c']) unreadable.onUnreadable('theo', frame, true);
  expect(shown()).toEqual(['undecryptable 3']);
  for (let message = 0; message < 3; message += 1) unreadable.onRecovered('theo');
  expect(shown()).toEqual([]);
});

test('messages from before this phone leave one row, until all of them have come again', async () => {
  const { unreadable, shown } = await open();
  for (let message = 0; message < 3; message += 1) unreadable.onPrePhone('theo');
  // The row carries no count; how many are missing is kept in memory, and the row goes with the
  // third recovery.
  expect(shown()).toEqual(['prePhone undefined']);
  for (let message = 0; message < 3; message += 1) unreadable.onRecovered('theo');
  expect(shown()).toEqual([]);
});
