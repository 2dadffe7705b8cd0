/*
 * Runs the group send pipeline over a real key store, with rows kept in memory and transport
 * replaced by functions that record what they are given. setUp returns a `world` whose functions
 * are looked up at the moment of each call, so a test can change who is reachable, or how storing
 * behaves, between two texts or in the middle of one. Timers are fake: finish moves the clock on
 * so that delays and repeated checks run. The tests then compare the order of what was sent, what
 * was left for later, and the status and ids of the rows.
 */
import { onAppActive } from '#/platform/appState';
import { GroupKeyStore } from './crypto/groupKeyStore';
import type { GroupRecord } from './envelope';
import {
  createSendOrchestrator,
  fanoutDelays,
  type GroupMessage,
  type GroupRows,
  type SendOrchestratorDeps,
} from './groupSend';
import type { ChatMedia } from './media';

// The app counts as active, and the listeners handed to onAppActive are kept by the mock so that a
// test can call them itself.
jest.mock('#/platform/appState', () => ({ isAppActive: () => true, onAppActive: jest.fn(() => () => {}) }));

const photo: ChatMedia = { mime: 'image/png', b64: 'x' };

interface Row {
  id: string;
  status: string;
  text?: string;
}

/** A pipeline over real group keys; `reach` decides who can be written to. */
function setUp(members = ['me', 'noor', 'theo', 'ploy']) {
  const groups = new Map<string, GroupRecord>([['g', { id: 'g', owner: 'me', members, epoch: 0, createdAt: 0 }]]);
  const keys = new GroupKeyStore();
  let rows: Row[] = [];
  // `k` is the kind of the envelope, `own` tells whether a copy for the sender's own devices went
  // along, and `n` is the number of a text under its key.
  const sent: { to: string; k: string; own: boolean; n?: number }[] = [];
  const later: string[] = [];
  // A row with a known id is taken out and added at the end, so its place changes, unlike with
  // setStatus.
  const put = (row: Row) => {
    rows = [...rows.filter(({ id }) => id !== row.id), row];
  };
  const setStatus = (id: string, status: string) => {
    rows = rows.map((row) => (row.id === id ? { ...row, status } : row));
  };
  const world = {
    keys,
    groups,
    sent,
    // A function, because `rows` is replaced with each change and a stored array would go stale.
    rows: () => rows.map(({ status, text }) => `${text} ${status}`),
    ids: () => rows.map(({ id }) => id),
    later,
    persist: async () => {},
    /** Whether the key reaches every device. */
    complete: (_to: string) => true,
    reach: (_to: string) => true,
    checks: async (_peers: string[]) => {},
    media: async (_to: string, _first: boolean) => true,
  };
  const shown = ({ id, text, media }: GroupMessage) => ({ id, text: media ? 'media' : text });
  const ui: GroupRows = {
    hold: (message) => put({ ...shown(message), status: 'sending' }),
    clearHold: ({ id }) => {
      rows = rows.filter((row) => row.id !== id);
    },
    markUnsent: (message) => put({ ...shown(message), status: 'failed' }),
    // The held row gets its final id in the same place, so texts keep their order on the screen
    // when their numbers are given.
    async replaceHeldText({ id: held, text }, { id }) {
      rows = rows.map((one) => (one.id === held ? { id, text, status: 'sending' } : one));
    },
    appendOwnMedia: (message) => put({ ...shown(message), status: 'sending' }),
    setStatus: (_, id, status) => setStatus(id, status),
  };
  let counter = 0;
  const deps: SendOrchestratorDeps = {
    me: () => 'me',
    isClosed: () => false,
    manager: () => ({
      ensureSelfSync: async () => {},
      ensurePeersHeld: (peers) => world.checks(peers),
      reportRateLimited: () => {},
    }),
    groupKeys: () => keys,
    persistGroupKeys: () => world.persist(),
    // Reachability is asked after `after` has settled, when the envelope really goes, so a test
    // may change it while a delay runs. An unreachable member shows as a rejection, and nothing is
    // recorded as sent.
    async fanoutSend(to, envelope, { after }, ownCopy) {
      await after;
      if (!world.reach(to)) throw new Error('nobody there');
      const { k, e } = JSON.parse(envelope);
      sent.push({ to, k, own: ownCopy !== undefined, n: e?.n });
      return { reached: true, complete: world.complete(to) };
    },
    // Without an envelope it is a file, which is sent again as a whole.
    sendLater: (to, envelope) => void later.push(`${to} ${envelope ? JSON.parse(envelope).k : 'file'}`),
    dispatchMedia: (to, _, { ownCopy }) => world.media(to, ownCopy),
    group: (id) => groups.get(id),
    groupTimer: () => 0,
    diag: () => {},
    newId: () => String(++counter),
    fanoutDelays,
    ui,
  };
  const { sendGroup, sendGroupMedia, retryGroup, ...others } = createSendOrchestrator(deps);
  const groupId = 'g';
  return {
    ...others,
    write: (text: string) => sendGroup({ groupId, text }),
    sendFile: () => sendGroupMedia({ groupId, media: photo }),
    retry: (id: string, text: string, media?: ChatMedia) => retryGroup({ groupId, id, text, media }),
    world,
  };
}

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => jest.useRealTimers());

/**
 * The work has begun when it is passed in. Awaiting it without moving the fake clock would hang as
 * soon as it waits for a timer.
 */
async function finish<Result>(work: Promise<Result>) {
  await jest.advanceTimersByTimeAsync(60000);
  return work;
}
/**
 * Sorted by name, since the delays between members do not follow a fixed order.
 */
const sentTo = ({ sent }: { sent: { to: string; k: string }[] }, kind: string) =>
  sent
    .filter(({ k }) => k === kind)
    .map(({ to }) => to)
    .sort();

test('the first text brings everybody the key, the next ones only the text; own devices get one copy of each', async () => {
  const { write, world } = setUp();
  await finish(write('one'));
  // All three keys go before the first text, since a member could not read the text without the
  // key.
  expect(world.sent.map(({ k }) => k)).toEqual(['gsk', 'gsk', 'gsk', 'g', 'g', 'g']);
  expect(world.sent.filter(({ own }) => own).map(({ k }) => k)).toEqual(['gsk', 'g']);
  await finish(write('two'));
  // The list still holds the three keys of the first text; a second distribution would make it
  // six.
  expect(sentTo(world, 'gsk')).toEqual(['noor', 'ploy', 'theo']);
  expect(world.rows()).toEqual(['one sent', 'two sent']);
});

test('texts that are written quickly reach each member in order, whatever their delays', async () => {
  const { write, world } = setUp();
  await finish(Promise.all(Array.from({ length: 10 }, (_, count) => write(`text ${count}`))));
  for (const member of ['noor', 'theo', 'ploy']) {
    // Keys carry no such number and drop out here, which leaves the numbers of the texts in the
    // order in which the member got them.
    const numbers = world.sent.flatMap(({ to, n }) => (to === member && n !== undefined ? n : []));
    expect(numbers).toEqual(Array.from({ length: 10 }, (_, count) => count));
  }
});

test('the owner hears that somebody leaves once her last text has gone to everybody', async () => {
  const { write, fanOut, world } = setUp();
  await finish(write('one'));
  world.sent.length = 0;
  const sending = write('I have to go');
  // Lets the text begin before the other envelope is handed in, without letting any later timer
  // run.
  await jest.advanceTimersByTimeAsync(0);
  // With isLast, the envelope for Noor has to wait for the text to Theo and Ploy, too, and not
  // just for her own.
  await finish(Promise.all([sending, fanOut(['noor'], { envelope: '{"k":"gm"}', isLast: true })]));
  expect(world.sent.map(({ k }) => k)).toEqual(['g', 'g', 'g', 'gm']);
});

test('a member who cannot be reached gets the key and then the text later', async () => {
  const { write, sendFile, fanOut, world } = setUp();
  world.reach = (to) => to !== 'theo';
  world.media = async (to) => to !== 'theo';
  await finish(write('one'));
  // The key is queued ahead of the text, because the text cannot be opened without it.
  expect(world.later).toEqual(['theo gsk', 'theo g']);
  // Both arrays are emptied in place, as the world and the functions that fill them share them.
  world.later.length = world.sent.length = 0;
  await finish(sendFile());
  expect(world.later).toEqual(['theo file']);
  world.reach = () => false;
  // The only receiver fails, so the result is empty, yet the envelope is kept for later.
  expect(await finish(fanOut(['noor'], { envelope: '{"k":"gm"}' }))).toEqual([]);
  expect(world.later).toEqual(['theo file', 'noor gm']);
});

test('what a member missed goes before the next text, however long the other members take', async () => {
  const { write, world } = setUp();
  await finish(write('one'));
  const followingAt: number[] = [];
  // For Theo, each attempt notes how much is waiting for him. The first push gives 1, so "two"
  // fails with nothing queued; the second gives 2, so "three" gets through, and by then "two" has
  // to be in the queue.
  world.reach = (to) => to !== 'theo' || followingAt.push(world.later.length) > 1;
  await finish(Promise.all([write('two'), write('three')]));
  expect(followingAt).toEqual([0, 1]);
});

test('a member with a device that the key did not reach gets the key with the next text, too', async () => {
  const { write, world } = setUp(['me', 'theo']);
  // The key arrives, but not at all of Theo's devices, so he must not count as holding it. It goes
  // once more with "two" and, being complete then, not with "three".
  world.complete = () => false;
  await finish(write('one'));
  world.complete = () => true;
  for (const text of ['two', 'three']) await finish(write(text));
  expect(world.sent.map(({ k }) => k)).toEqual(['gsk', 'g', 'gsk', 'g', 'g']);
  expect(world.rows()).toEqual(['one sent', 'two sent', 'three sent']);
});

test('nothing is encrypted under a key that nobody holds', async () => {
  const { write, retry, world } = setUp();
  world.reach = () => false;
  await finish(write('lost'));
  expect([world.rows(), world.later]).toEqual([['lost failed'], []]);
  // The failed text has used up no number, so the retry below gets 0.
  expect(world.keys.distribution('g').n).toBe(0);

  world.reach = () => true;
  const [row = ''] = world.ids();
  await finish(retry(row, 'lost'));
  expect(world.rows()).toEqual(['lost sent']);
  // The retry replaces the id of the held row with one made of group, sender, key and number.
  expect(world.ids()).toEqual([`g:me:${world.keys.distribution('g').keyId}:0`]);
});

test('a text gets its number and goes out once the key that it used up is stored', async () => {
  const { write, world } = setUp();
  await finish(write('one'));
  world.sent.length = 0;
  let stored = () => {};
  // Storing hangs until the test calls `stored`, which keeps the text between using the key and
  // going out.
  world.persist = () => new Promise<void>((resolve) => (stored = resolve));
  const sending = finish(write('two'));
  await jest.advanceTimersByTimeAsync(10000);
  expect([world.rows(), world.sent]).toEqual([['one sent', 'two sending'], []]);
  // Until the key is stored, the row keeps a temporary id; a final one would name a number that a
  // restart might give out again.
  expect(world.ids()[1]).toContain(':held:');
  stored();
  await finish(sending);
  expect(world.ids()[1]).toBe(`g:me:${world.keys.distribution('g').keyId}:1`);
  expect(sentTo(world, 'g')).toHaveLength(3);
});

test('a phone that is put away sends at once what was to go out a little later', async () => {
  const { write, world } = setUp();
  await finish(write('one'));
  world.sent.length = 0;
  // A high random value makes sure that there is a delay to cut short.
  const random = jest.spyOn(Math, 'random').mockReturnValue(0.9);
  const sending = write('help');
  await jest.advanceTimersByTimeAsync(1);
  expect(world.sent).toEqual([]);
  // Reports that the app is no longer active. The clock is not moved after this, so the text
  // arrives only if the remaining delays are dropped.
  for (const [listener] of jest.mocked(onAppActive).mock.calls) listener(false);
  await sending;
  random.mockRestore();
  expect(sentTo(world, 'g')).toEqual(['noor', 'ploy', 'theo']);
});

test('somebody removed while the key travels gets neither the new key nor the text', async () => {
  const { write, runRekeyPlan, world } = setUp();
  const sending = write('after');
  await jest.advanceTimersByTimeAsync(0);
  // The record is replaced while the first key is on its way, so the receivers have to be taken
  // from the group again before the text goes.
  world.groups.set('g', { ...(world.groups.get('g') as GroupRecord), members: ['me', 'noor', 'ploy'] });
  const rekey = runRekeyPlan('g', { rotate: true, distributeTo: ['noor', 'ploy'] });
  const { keyId } = world.keys.distribution('g');
  await finish(Promise.all([sending, rekey]));
  expect(sentTo(world, 'g')).toEqual(['noor', 'ploy']);
  // The text is numbered 0 under the new key, which shows that it was not encrypted under the one
  // Theo may have received.
  expect(world.ids()).toEqual([`g:me:${keyId}:0`]);
  expect(world.keys.withoutKey('g', ['noor', 'ploy', 'theo'])).toEqual(['theo']);
});

test('texts written one after the other stay in that order while the first key travels', async () => {
  const { write, world } = setUp();
  const sending = ['one', 'two', 'three'].map((text) => write(text));
  await finish(Promise.all(sending));
  expect(world.rows()).toEqual(['one sent', 'two sent', 'three sent']);
  // Three texts start without a key, yet each member gets it once: the later texts wait for the
  // first distribution.
  expect(sentTo(world, 'gsk')).toEqual(['noor', 'ploy', 'theo']);
});

// An unreadable device list is tried again and fails the text if it stays so; after another error
// the text goes out without a further check.
test.each([
  ['[crypto] contact device list empty or unreadable: held', 6, 'hi failed'],
  ['[crypto] self device registry unreadable', 6, 'hi failed'],
  ['anything else', 1, 'hi sent'],
])('a check that fails with "%s" is made %i times', async (message, times, row) => {
  const { write, world } = setUp();
  const checks = jest.fn(async (_: string[]) => {
    throw new Error(message);
  });
  world.checks = checks;
  const sending = write('hi');
  await jest.advanceTimersByTimeAsync(500);
  if (times > 1) expect(world.rows()).toEqual(['hi sending']);
  await finish(sending);
  // Members are checked one by one, so six rounds make 18 calls and a single round makes 3.
  expect(checks.mock.calls.map(([peers]) => peers)).toEqual(
    Array(times)
      .fill([['noor'], ['theo'], ['ploy']])
      .flat(),
  );
  expect(world.rows()).toEqual([row]);
});

test('a member whose devices cannot be read holds nobody else up, and gets key and text later', async () => {
  const { write, world } = setUp();
  world.checks = async ([peer]) => {
    if (peer === 'noor') throw new Error('[crypto] contact device list empty or unreadable: held');
  };
  world.reach = (to) => to !== 'noor';
  const sending = write('help');
  await jest.advanceTimersByTimeAsync(9000);
  // After nine seconds the others have the text and the row reads "sent", although Noor's check
  // still fails. Her key and text are queued in that order.
  expect([sentTo(world, 'g'), world.rows()]).toEqual([['ploy', 'theo'], ['help sent']]);
  expect(world.later).toEqual(['noor gsk', 'noor g']);
  await sending;
});

test('alone in a group, a text fails and no key is sent', async () => {
  const { write, world } = setUp(['me']);
  await finish(write('hello?'));
  expect(world.rows()).toEqual(['hello? failed']);
  expect(world.sent).toEqual([]);
});

test('media go to each member, the first at once with the copy for own devices, and keep their id when retried', async () => {
  const { sendFile, retry, world } = setUp();
  const reached: [string, boolean][] = [];
  world.media = async (to, first) => {
    // One failure by exception and two by `false` must not keep the remaining members from being
    // tried, and together they fail the row.
    reached.push([to, first]);
    if (to === 'noor') throw new Error('broken');
    return false;
  };
  await finish(sendFile());
  expect(reached[0]).toEqual(['noor', true]);
  expect(reached).toHaveLength(3);
  expect(world.rows()).toEqual(['media failed']);

  const [id = ''] = world.ids();
  world.media = async (to) => to === 'ploy';
  await finish(retry(id, '', photo));
  // One member who was reached is enough for "sent". Unlike a text, the file keeps its id, as it
  // has no number under the key.
  expect([world.ids(), world.rows()]).toEqual([[id], ['media sent']]);
});
