import { isAppActive } from '#/platform/appState';
import { WrongKey } from './recordStore';
import { createTestPhone } from './testing';

jest.mock('#/platform/appState', () => ({ isAppActive: jest.fn(() => true), onAppActive: () => () => {} }));

const baseKey = '0102030405060708'.repeat(4);

test('what was saved comes back, and only null stands for nothing', async () => {
  const { records, values } = createTestPhone();
  values.set('theme', '');
  await records.savePlain('readReceipts', false);
  await records.saveSecure('chat', { text: 'smörgås 🥪' });
  await records.saveSecure('cleared', null);

  expect(await records.loadPlain('readReceipts')).toBe(false);
  expect(await records.loadPlain('theme')).toBeNull();
  expect(await records.loadSecure('chat')).toEqual({ text: 'smörgås 🥪' });
  expect(await records.loadSecure('cleared')).toBeNull();
  expect(await records.loadSecure('never')).toBeNull();
});

test('records of older installs stay readable, and new ones have their form', async () => {
  const { store, values, entries } = createTestPhone({ atRestBaseKey: baseKey });
  const records = store.of('user-1');
  // Worked out by another program.
  values.set(
    'sec:user-1:chat',
    '000102030405060708090a0b0c0d0e0f1011121314151617:570fe46a00241806b7307717da0aa0ac8adcd936d175016bc064f1eafe9bc03df7a36fe4',
  );
  expect(await records.loadSecure('chat')).toEqual({ text: 'smörgås' });

  await records.saveSecure('chat', ['hello']);
  const tagAndText = 2 * (16 + '["hello"]'.length);
  expect(values.get('sec:user-1:chat')).toMatch(new RegExp(`^[0-9a-f]{48}:[0-9a-f]{${tagAndText}}$`));
  expect(await records.loadSecure('chat')).toEqual(['hello']);
  expect(entries.size).toBe(0);
});

test('without a set key the install makes one of its own, once for everybody who asks', async () => {
  const { records, entries, restart } = createTestPhone();
  await Promise.all(['a', 'b', 'c'].map((name) => records.saveSecure(name, name)));

  expect([...entries]).toEqual([
    ['messages.datakey.v1', { username: 'messages', password: expect.stringMatching(/^[0-9a-f]{64}$/) }],
  ]);
  const later = restart();
  expect(await Promise.all(['a', 'b', 'c'].map((name) => later.loadSecure(name)))).toEqual(['a', 'b', 'c']);
});

test('no account reads what another one wrote, however late its writes are', async () => {
  const { store, values, files } = createTestPhone();
  const [ann, bob] = [store.of('ann'), store.of('bob')];
  await Promise.all([
    ann.saveSecure('chat', 'of ann'),
    ann.saveFile('photo', Uint8Array.of(1)),
    bob.loadSecure('chat'),
  ]);
  expect([await bob.loadSecure('chat'), await bob.loadFile('photo')]).toEqual([null, null]);
  expect([await bob.secureNames(''), await bob.fileNames()]).toEqual([[], []]);

  values.set('sec:bob:chat', values.get('sec:ann:chat') ?? '');
  expect(await bob.loadSecure('chat')).toBeNull();
  const [stored = ''] = files.keys();
  files.set(stored.replace('photo', 'other'), files.get(stored) ?? new Uint8Array());
  expect(await ann.loadFile('other')).toBeNull();
  expect(await ann.loadFile('photo')).toEqual(Uint8Array.of(1));
});

test('a closed handle writes nothing more, while another of the same account goes on', async () => {
  const { store } = createTestPhone();
  const [old, next] = [store.of('ann'), store.of('ann')];
  await old.saveSecure('chat', 'before');
  const underWay = [old.saveSecure('chat', 'late'), old.removeSecure('chat'), old.saveFile('photo', Uint8Array.of(1))];
  old.close();
  for (const write of [...underWay, old.saveSecure('chat', 'later'), old.savePlain('theme', 1)]) {
    await expect(write).rejects.toThrow('closed');
  }
  expect([await next.loadSecure('chat'), await next.loadFile('photo'), await next.loadPlain('theme')]).toEqual([
    'before',
    null,
    null,
  ]);
  await next.saveSecure('chat', 'after');
  expect(await next.loadSecure('chat')).toBe('after');
});

test('records are found by how their names begin, and are gone once removed', async () => {
  const { records } = createTestPhone();
  for (const name of ['thread/a/0', 'thread/a/1', 'thread/b/0', 'peers']) records.saveSecure(name, name);
  expect((await records.secureNames('thread/a/')).sort()).toEqual(['thread/a/0', 'thread/a/1']);
  records.removeSecure('thread/a/0');
  expect(await records.secureNames('thread/a/')).toEqual(['thread/a/1']);
  expect(await records.loadSecure('thread/a/0')).toBeNull();

  await records.saveFile('photo', Uint8Array.of(7));
  expect(await records.fileNames()).toEqual(['photo']);
  await records.removeFile('photo');
  expect(await records.loadFile('photo')).toBeNull();
});

test('a damaged record reads as null; one whose key is out of reach fails and stays as it was', async () => {
  const phone = createTestPhone();
  const { records, values } = phone;
  await records.saveSecure('chat', 'hello');
  const stored = values.get('sec:me:chat') ?? '';

  for (const position of [0, 50, stored.length - 1]) {
    const flipped = stored[position] === '0' ? '1' : '0';
    values.set('sec:me:chat', stored.slice(0, position) + flipped + stored.slice(position + 1));
    expect(await records.loadSecure('chat')).toBeNull();
  }
  values.set('sec:me:chat', 'no colon');
  expect(await records.loadSecure('chat')).toBeNull();

  values.set('sec:me:chat', stored);
  const later = phone.restart();
  phone.locked = true;
  await expect(later.loadSecure('chat')).rejects.toThrow('locked');
  await expect(later.loadSecure('never')).rejects.toThrow('locked');
  await expect(later.saveSecure('chat', 'new')).rejects.toThrow('locked');
  phone.locked = false;
  expect(await later.loadSecure('chat')).toBe('hello');
});

test('records that only another build can open are told from damaged ones, and from those of a lost key', async () => {
  const older = createTestPhone({ atRestBaseKey: baseKey });
  await older.records.saveSecure('crypto.identity.me', { idSign: 1 });
  await older.records.saveSecure('people', {});
  const phone = createTestPhone();
  for (const [name, value] of older.values) phone.values.set(name, value);
  await expect(phone.records.checkKey()).rejects.toThrow(WrongKey);
  await expect(phone.restart().checkKey()).rejects.toThrow(WrongKey);
  await phone.store.of('another').checkKey();

  const own = createTestPhone();
  await own.records.saveSecure('crypto.identity.me', { idSign: 1 });
  await own.records.saveSecure('people', {});
  own.values.set('sec:me:crypto.identity.me', 'damaged');
  await own.restart().checkKey();
  own.entries.clear();
  await own.restart().checkKey();
  // Until something new is stored, no record opens.
  await own.restart().checkKey();
});

test('the last save of a record wins, however large the one before; each holds the value as it was then', async () => {
  const { records } = createTestPhone();
  const chat = { text: 'x'.repeat(3_000_000) };
  const saves = [records.saveSecure('chat', chat)];
  chat.text = 'short';
  saves.push(records.saveSecure('chat', chat));
  chat.text = 'changed afterwards';

  expect(await records.loadSecure('chat')).toEqual({ text: 'short' });
  await Promise.all(saves);
  await records.saveSecure('chat', 'y'.repeat(3_000_000));
  expect(await records.loadSecure('chat')).toBe('y'.repeat(3_000_000));
});

test('a large record is stored in the background too, where a phone runs no timers', async () => {
  const { records, values } = createTestPhone();
  jest.mocked(isAppActive).mockReturnValue(false);
  jest.useFakeTimers();
  await records.saveSecure('chat', 'x'.repeat(3_000_000));
  jest.useRealTimers();
  expect(values.get('sec:me:chat')?.length).toBeGreaterThan(6_000_000);
});

test.each([
  ['a fresh install', {}, null],
  ['an install whose user has answered a shout', { 'sec:u:shoutAnswers': 'x' }, null],
  ['an install with traces of the messenger', { 'crypto.deviceId.u': '"d"' }, false],
  ['a switch that was set', { shareCode: '"c"', readReceipts: 'true' }, true],
])('read receipts on %s', async (_, stored, expected) => {
  const { store, values } = createTestPhone();
  for (const [key, value] of Object.entries(stored)) values.set(key, value);
  await store.initReadReceiptDefault();
  expect(await store.loadPlain('readReceipts')).toBe(expected);

  // Only the first start decides.
  values.set('sec:x', 'later trace');
  await store.initReadReceiptDefault();
  expect(await store.loadPlain('readReceipts')).toBe(expected);
});

test('the purge takes the ten unscoped records of old and nothing else', async () => {
  const { store, values } = createTestPhone();
  for (const key of ['sec:messages', 'sec:subjects', 'sec:groups', 'sec:u:messages']) values.set(key, 'x');
  await store.purgeLegacySecure();
  expect([...values.keys()]).toEqual(['sec:groups', 'sec:u:messages']);
});
