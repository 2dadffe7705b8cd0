/*
 * Checks the grouping by day, the feed store and the preference store without a network. Calls are
 * replaced by held ones that stay open until the test answers or fails them, which lets it act
 * while a request is under way. Each store is then read through its own `get`, as the screens do.
 */
import { ApiError } from '#/api/http';
import type { FeedItem, NotificationPreferences } from '#/api/notifications';
import { wait } from '#/base/wait';
import { withId } from '../parts/answers';
import { createFeed } from './feed';
import { createPreferences, shownPreferences } from './preferences';
import { groupByDay } from './rules';

/** A call that answers when the test says so. */
function heldCall<Value>() {
  // Open calls, the oldest first. `settle` takes from the front, so answers reach the calls in the
  // order they were made.
  const waiting: { resolve(value: Value): void; reject(error: Error): void }[] = [];
  const call = jest.fn((..._: unknown[]) => new Promise<Value>((resolve, reject) => waiting.push({ resolve, reject })));
  const settle = async (act: (one: (typeof waiting)[number]) => void) => {
    const next = waiting.shift();
    if (!next) throw new Error('Nothing was called.');
    act(next);
    // Gives the code under test time to handle the answer before the test goes on to its checks.
    await wait(0);
  };
  return {
    call,
    answer: (value: Value) => settle(({ resolve }) => resolve(value)),
    fail: () => settle(({ reject }) => reject(new ApiError(0, 'No line.'))),
  };
}

/**
 * The cast lets a test pass fields of the wrong type, as a back end might send them.
 */
const item = (id: string, rest = {}) => ({ id, createdAt: 0, ...rest }) as FeedItem;

test('the day begins at midnight on the phone, and what has no date still shows', () => {
  const now = new Date(2027, 4, 1, 12).getTime();
  const midnight = new Date(2027, 4, 1).getTime();
  // Null and the entry without an id are dropped, and the number 7 becomes the text '7'. That
  // entry has no `createdAt`, so its comparison with midnight is false and it lands in the earlier
  // group.
  const items = withId<FeedItem>([
    item('a', { createdAt: midnight }),
    null,
    item('b', { createdAt: midnight - 1 }),
    { id: 7 },
    {},
  ]);
  const { today, earlier } = groupByDay(items, now);
  expect([today, earlier].map((group) => group.map(({ id }) => id))).toEqual([['a'], ['b', '7']]);
});

describe('the feed', () => {
  function open() {
    const read = heldCall<{ items: FeedItem[] }>();
    // Dismissing and clearing are refused throughout, which shows that rows stay away whatever the
    // back end says.
    const refused = () => Promise.reject(new ApiError(500, 'No.'));
    const feed = createFeed({
      getFeed: read.call,
      dismissItem: refused,
      clearAll: refused,
      markAllRead: async () => null,
    });
    return { feed, read, ids: () => feed.get().items?.map(({ id }) => id) };
  }
  const answer = (...ids: string[]) => ({ items: ids.map((id) => item(id)) });

  test('keeps its rows when a load fails, and says why when it has none', async () => {
    const { feed, read, ids } = open();
    void feed.load('token');
    await read.fail();
    // `items` is still null rather than empty, which is how the page tells a failed first load
    // from an empty feed.
    expect(feed.get()).toEqual({ items: null, error: 'No line.' });
    void feed.load('token');
    await read.answer(answer('a'));
    expect(feed.get().error).toBeNull();
    void feed.load('token');
    await read.fail();
    expect([ids(), feed.get().error]).toEqual([['a'], 'No line.']);
  });

  test('drops what is no text, and keeps the row', async () => {
    const { feed, read } = open();
    void feed.load('token');
    await read.answer({ items: [item('a', { title: { text: 'Alarm' }, body: 'Call her.' })] });
    expect(feed.get().items).toEqual([{ id: 'a', createdAt: 0, title: undefined, body: 'Call her.' }]);
  });

  test('takes rows away at once, and does not bring them back with any load', async () => {
    const { feed, read, ids } = open();
    void feed.load('token');
    await read.answer(answer('a', 'b', 'c'));
    feed.dismiss('token', 'a');
    expect(ids()).toEqual(['b', 'c']);
    // This load starts before 'b' is dismissed, yet its answer still lists it. The put-away ids
    // are applied when the answer arrives, so just 'c' is left, and the refused dismissals leave
    // `error` null.
    void feed.load('token');
    feed.dismiss('token', 'b');
    await read.answer(answer('a', 'b', 'c'));
    expect([ids(), feed.get().error]).toEqual([['c'], null]);

    void feed.load('token');
    // Puts away the ids on show at this moment, here 'c'. The id 'new' was not among them, so the
    // answer below may bring it in.
    feed.clear('token');
    expect(ids()).toEqual([]);
    // What came meanwhile is shown.
    await read.answer(answer('new', 'c'));
    expect(ids()).toEqual(['new']);
  });

  test('shows the answer of the latest load only', async () => {
    const { feed, read, ids } = open();
    void feed.load('token');
    void feed.load('token');
    // Settles the first of the two loads. A second has started since, so this answer is discarded
    // and the items remain null.
    await read.answer(answer('old'));
    expect(ids()).toBeUndefined();
    await read.answer(answer('new'));
    expect(ids()).toEqual(['new']);
  });
});

test('changes of the preferences go out in turn, and a refusal takes back its own only', async () => {
  const [read, sent] = [heldCall<NotificationPreferences>(), heldCall<NotificationPreferences>()];
  const preferences = createPreferences({
    getPreferences: read.call,
    // With `find` answering false, a failed send ends as a refusal and its change is dropped.
    updatePreferences: (_, change) => ({ send: () => sent.call(change), find: async () => false }),
  });
  const record = { money: true, offers: false, quiet_start: '22:00' } as NotificationPreferences;
  const shown = () => shownPreferences(preferences.get());

  void preferences.load('token');
  // The store starts a call in a `then`, one microtask later. Without this pause nothing would be
  // waiting and `fail` would throw.
  await Promise.resolve();
  await read.fail();
  expect([shown(), preferences.get().error]).toEqual([null, 'No line.']);
  void preferences.load('token');
  await Promise.resolve();
  await read.answer(record);

  void preferences.change('token', { money: false });
  void preferences.change('token', { offers: true });
  void preferences.change('token', { quiet_start: '23:00' });
  await Promise.resolve();
  expect(shown()).toEqual({ money: false, offers: true, quiet_start: '23:00' });
  // Three changes are on show but one call is out, since the next waits for the answer before it.
  expect(sent.call).toHaveBeenCalledTimes(1);
  await sent.answer({ ...record, money: false });
  await sent.fail();
  // The refused `offers` falls back to the record's false. `money` now comes from the answered
  // record, while `quiet_start` is still a pending change.
  expect(shown()).toEqual({ money: false, offers: false, quiet_start: '23:00' });
  await sent.answer({ ...record, money: false, quiet_start: '23:00' });
  expect(shown()).toEqual({ money: false, offers: false, quiet_start: '23:00' });
  expect(sent.call.mock.calls.map(([change]) => change)).toEqual([
    { money: false },
    { offers: true },
    { quiet_start: '23:00' },
  ]);
});
