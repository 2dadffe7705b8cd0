import {
  createListedInstall,
  createTestBackEnd,
  createTestClock,
  createTestInstall,
  type TestInstall,
} from '../../testing';
import { ERR_PEER_LIST_UNREADABLE, isPeerListUnreadableError } from './contacts';

beforeEach(() => {
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});

async function meet() {
  const backEnd = createTestBackEnd();
  const clock = createTestClock();
  const ann = await createListedInstall(backEnd, 'ann', { clock });
  const bob = await createListedInstall(backEnd, 'bob', { clock });
  const pin = () => ann.manager.pins.get('bob');
  const names = () => ann.heard.diagnostics.map(([name]) => name);
  return { backEnd, clock, ann, bob, pin, names };
}

/** Bob takes a new phone, which replaces his old one. */
async function newPhone(backEnd: ReturnType<typeof createTestBackEnd>) {
  backEnd.registry('bob').clear();
  return createListedInstall(backEnd, 'bob');
}

const keyOf = (install: TestInstall) => install.manager.myIdSignPub();

test('the first key is trusted without a word, a change is told once', async () => {
  const { backEnd, ann, bob, pin, names } = await meet();
  await ann.manager.ensurePeersHeld(['bob', 'ann']);
  expect(pin()).toMatchObject({ key: await keyOf(bob), entry: true });
  expect(ann.heard.changed).toEqual([]);

  const next = await newPhone(backEnd);
  const findings = {};
  await ann.manager.ensurePeersHeld(['bob'], findings);
  await ann.manager.ensurePeersHeld(['bob'], findings);
  expect(pin()).toMatchObject({ key: await keyOf(next), entry: true });
  expect(ann.heard.changed).toEqual([['bob', findings]]);
  expect(names()).toEqual(['peer_identity_changed']);
  await ann.restart();
  expect(pin()).toMatchObject({ key: await keyOf(next) });
});

test('of two first devices the trusted one counts, with what it vouches for', async () => {
  const { backEnd, ann, bob, pin } = await meet();
  await ann.manager.ensurePeersHeld(['bob']);
  const registry = backEnd.registry('bob');
  registry.clear();
  const second = await createListedInstall(backEnd, 'bob');
  await createListedInstall(backEnd, 'bob', { anchor: second });
  await bob.manager.registerThisDevice();
  const frames = await ann.manager.encryptToAll('bob', 'hello');
  expect(frames.map(({ toDevice }) => toDevice)).toEqual([bob.id]);
  expect(pin()?.key).toBe(await keyOf(bob));
});

test('a peer whose devices were known once is not written to when their list is gone', async () => {
  const { backEnd, ann, names } = await meet();
  await ann.manager.ensurePeersHeld(['bob']);
  backEnd.registry('bob').clear();
  const held = await ann.manager.ensurePeersHeld(['carl', 'bob']).catch((error: unknown) => error);
  expect(isPeerListUnreadableError(held)).toBe(true);
  await expect(ann.manager.encryptToAll('bob', 'hello')).rejects.toThrow(ERR_PEER_LIST_UNREADABLE);
  expect(names()).toEqual(['device_registry_empty', 'peer_list_unreadable']);

  backEnd.failing.set('listDeviceBundles', 2);
  await expect(ann.manager.ensurePeersHeld(['bob'])).rejects.toThrow(ERR_PEER_LIST_UNREADABLE);
  expect(ann.heard.diagnostics).toContainEqual([
    'device_registry_unavailable',
    { scope: 'peer', err: '/listDeviceBundles -> 503' },
  ]);
});

test('one failed reading of a list is made good by a second', async () => {
  const { backEnd, ann } = await meet();
  backEnd.failing.set('listDeviceBundles', 1);
  expect(await ann.manager.encryptToAll('bob', 'hello')).toHaveLength(1);
  expect(ann.heard.diagnostics).toEqual([]);
});

test('a key that only the account bundle names never replaces one from the device list', async () => {
  const { backEnd, ann, bob, pin } = await meet();
  await ann.manager.encryptToAll('bob', 'hello');
  const other = createTestInstall(backEnd, 'bob');
  await other.manager.publish();
  backEnd.registry('bob').clear();
  // Its words would not stand for the key in use.
  expect(await ann.manager.safetyNumber('bob')).toEqual({ kind: 'unreachable' });
  expect(pin()?.key).toBe(await keyOf(bob));
  expect(ann.heard.changed).toEqual([]);
});

test('changes that an earlier version left untold are told once, by whoever asks for them', async () => {
  const { backEnd, ann, pin } = await meet();
  await ann.manager.ensurePeersHeld(['bob']);
  const next = await newPhone(backEnd);
  Object.assign(pin() ?? {}, { next: { key: await keyOf(next) } });
  expect(await ann.manager.legacyChanges()).toEqual(['bob']);
  await ann.manager.settleLegacyChanges(['bob']);
  expect(await ann.manager.legacyChanges()).toEqual([]);
  await ann.manager.ensurePeersHeld(['bob']);
  expect(pin()).toMatchObject({ key: await keyOf(next) });
  expect(ann.heard.changed).toEqual([]);
});

test('a phone that wrote before the registry had it is told of once, unless words were compared since', async () => {
  for (const hasCompared of [false, true]) {
    const { backEnd, ann, bob } = await meet();
    await ann.manager.ensurePeersHeld(['bob']);
    const next = await newPhone(backEnd);
    ann.manager.pins.noteUnlisted('bob', await keyOf(next));
    if (hasCompared) await ann.manager.storedKeyIs('bob', await keyOf(bob));
    await ann.manager.ensurePeersHeld(['bob']);
    expect(ann.heard.changed).toHaveLength(hasCompared ? 2 : 1);
  }
});

test('only the key that is trusted now counts as compared', async () => {
  const { ann, bob } = await meet();
  await ann.manager.ensurePeersHeld(['bob']);
  expect(await ann.manager.storedKeyIs('bob', await keyOf(bob))).toBe(true);
  expect(await ann.manager.storedKeyIs('bob', await keyOf(ann))).toBe(false);
  expect(await ann.manager.storedKeyIs('carl', '')).toBe(false);
});

test('the same report comes at once, and then every ten minutes with its number', async () => {
  const { clock, ann } = await meet();
  const report = () => ann.manager.reportRateLimited('some_trouble', 'peer', { kind: 'add' });
  for (let call = 0; call < 5; call += 1) report();
  clock.time += 600000;
  report();
  expect(ann.heard.diagnostics).toEqual([
    ['some_trouble', { scope: 'peer', kind: 'add' }],
    ['some_trouble', { scope: 'peer', kind: 'add', count: 5 }],
  ]);
});
