/*
 * Runs the chat store against a simulated phone whose records and files the tests can inspect,
 * damage or make fail. Most tests fill a store, wait until it is written or close it, and then
 * open another one on the same phone to see what survived. They cover paging, files of rows,
 * failed reads and writes, the conversion of older records, wiping and expiry.
 */
import { WrongKey } from '../../core/recordStore';
import { createTestPhone } from '../../core/testing';
import type { ChatMessage } from '../records';
import { openChatStore } from './chatStore';

/**
 * The text equals the id unless it is overridden, so a list of ids is enough to recognise rows.
 */
const row = (id: string, more: Partial<ChatMessage> = {}): ChatMessage => ({
  id,
  text: id,
  out: false,
  ts: 1,
  ...more,
});
/**
 * The store's clock stands still at 1000 unless a test passes another time; rows with `expiresAt`
 * are judged by it.
 */
const open = (phone: ReturnType<typeof createTestPhone>, now = 1000) => openChatStore(phone.store, 'me', () => now);
const recordNames = ({ values }: ReturnType<typeof createTestPhone>, part: string) =>
  [...values.keys()].filter((name) => name.includes(part));

/**
 * Closing first lets pending changes reach the phone, so that the new store has only stored data
 * to go by.
 */
async function reopened(
  phone: ReturnType<typeof createTestPhone>,
  store: Awaited<ReturnType<typeof open>>,
  now?: number,
) {
  await store.close();
  phone.restart();
  return open(phone, now);
}

test('conversations, lists and photos come back after a restart, whatever their ids are called', async () => {
  const phone = createTestPhone();
  const store = await open(phone);
  // Names that a plain object already has, a slash as in the names of records, and characters
  // beyond ASCII: each could get lost or mixed up if ids were used carelessly as keys.
  const ids = ['__proto__', 'a/b', 'constructor', 'ünïcode 🥪'];
  for (const id of ids) {
    store.messages.append(id, row('1', { media: store.files.keep({ mime: 'image/png', b64: 'AAAA' }) }));
    store.timers.set(id, 60);
  }
  // Inserted before row "1", so the order after the restart must come from the stored position;
  // both rows have the same `ts`.
  store.messages.append('a/b', row('0'), '1');
  const later = await reopened(phone, store);
  expect(later.messages.ids().sort()).toEqual([...ids].sort());
  expect(later.messages.rows('a/b').map(({ id }) => id)).toEqual(['0', '1']);
  expect(ids.map((id) => later.timers.get(id))).toEqual([60, 60, 60, 60]);
  const media = later.messages.row('__proto__', '1')?.media;
  expect(media && (await later.files.read(media))).toEqual({ mime: 'image/png', b64: 'AAAA' });
});

test('a changed row writes its page and no other', async () => {
  const phone = createTestPhone();
  const store = await open(phone);
  for (let id = 0; id < 250; id += 1) store.messages.append('noor', row(`${id}`));
  await store.stored();
  const before = new Map(phone.values);
  // 250 short rows make three records: 0 to 99, 100 to 199 and 200 to 249. Row 120 therefore
  // belongs to page 1, the one expected below.
  expect(recordNames(phone, 'messages/noor')).toHaveLength(3);

  store.messages.patch('noor', '120', { text: 'changed' });
  await store.stored();
  // Compares values with the earlier copy, so a record that is new or has other content counts as
  // written.
  const written = [...phone.values].filter(([name, value]) => before.get(name) !== value).map(([name]) => name);
  expect(written).toEqual(['sec:me:messages/noor/1']);
  expect(store.messages.rows('noor')).toHaveLength(250);

  // Leaves rows 0 to 99, which fit one page; the records of the two emptied pages must disappear
  // too.
  store.messages.removeRows(({ id }) => Number(id) >= 100);
  await store.stored();
  expect(recordNames(phone, 'messages/noor')).toHaveLength(1);
});

test('very long texts, which another program may send, fill a page sooner', async () => {
  const phone = createTestPhone();
  const store = await open(phone);
  // Eight texts of 100,000 characters end up in four records, two in each, far below the number of
  // rows that a page of short texts holds.
  for (let id = 0; id < 8; id += 1) store.messages.append('noor', row(`${id}`, { text: 'x'.repeat(100_000) }));
  await store.stored();
  expect(recordNames(phone, 'messages/noor')).toHaveLength(4);
});

test('the file of a row goes with it, and one without a row goes at the next start', async () => {
  const phone = createTestPhone();
  const store = await open(phone);
  const keep = () => store.files.keep({ mime: 'image/png', b64: 'AAAA' });
  store.messages.append('noor', row('1', { media: keep(), expiresAt: 2000 }));
  store.messages.append('noor', row('2', { media: keep() }));
  // This file belongs to no row. It still counts among the three below, since only the next start
  // looks for such files.
  keep();
  await store.stored();
  expect(phone.files.size).toBe(3);
  // The clock is exactly at `expiresAt` of row 1, which is already enough for it to go. Its file
  // and the one without a row go with it, which leaves one of three.
  const later = await reopened(phone, store, 2000);
  await later.stored();
  expect(later.messages.rows('noor').map(({ id }) => id)).toEqual(['2']);
  expect(phone.files.size).toBe(1);
});

test('a damaged record costs only itself; while the phone keeps its key locked, nothing opens', async () => {
  const phone = createTestPhone();
  const store = await open(phone);
  for (const peer of ['noor', 'theo']) {
    store.messages.append(peer, row('1'));
    store.accepted.set(peer, true);
  }
  await store.close();
  // This was the only page of noor, so the whole conversation is missing later, while the separate
  // list of accepted peers still names both.
  phone.values.set('sec:me:messages/noor/0', 'damaged');
  phone.values.set('sec:me:timers', 'damaged');
  phone.restart();
  phone.locked = true;
  // A locked key must make opening fail rather than look like damage; the same records open
  // normally once it is unlocked.
  await expect(open(phone)).rejects.toThrow('locked');
  phone.locked = false;
  const later = await open(phone);
  expect([later.messages.ids(), later.accepted.ids()]).toEqual([['theo'], ['noor', 'theo']]);
});

test('a build without the key of an older install leaves its messages and photos as they are', async () => {
  const older = createTestPhone({ atRestBaseKey: 'a1'.repeat(32) });
  const store = await open(older);
  store.messages.append('noor', row('1', { media: store.files.keep({ mime: 'image/png', b64: 'AAAA' }) }));
  await store.close();
  const phone = createTestPhone();
  for (const [name, value] of older.values) phone.values.set(name, value);
  for (const [name, bytes] of older.files) phone.files.set(name, bytes);
  const before = [new Map(phone.values), new Map(phone.files)];
  // The app may end, or the phone refuse, before this build has stored a key of its own.
  jest.spyOn(phone.entries, 'set').mockImplementationOnce(() => {
    throw new Error('refused');
  });
  await expect(open(phone)).rejects.toThrow('refused');
  phone.restart();
  await expect(open(phone)).rejects.toThrow(WrongKey);
  // The comparison leaves out this one record; everything else, files included, must equal the
  // copy made before both attempts.
  phone.values.delete('messagesKey');
  expect([phone.values, phone.files]).toEqual(before);
});

test('a start that cannot read everything changes nothing', async () => {
  const phone = createTestPhone();
  const store = await open(phone);
  store.messages.append('noor', row('1', { expiresAt: 2000 }));
  store.byGroup.append('grp', row('2'));
  store.waiting.hold('topic', 'id', { from: 'noor', text: 'text' });
  await store.close();
  phone.restart();
  // Of files only the names are compared, with an empty text in place of their content.
  const before = new Map([...phone.values, ...[...phone.files].map(([name]) => [name, ''] as const)]);
  // Bound before the spy replaces `get`, so that other records can still be read while those of
  // groups fail.
  const read = phone.values.get.bind(phone.values);
  const reading = jest.spyOn(phone.values, 'get').mockImplementation((name) => {
    if (name.includes('byGroup/')) throw new Error('the disk does not answer');
    return read(name);
  });
  // At this far future time, a complete start would drop the expired row and the waiting envelope.
  // Both must stay when a part cannot be read.
  await expect(open(phone, Date.now() * 2)).rejects.toThrow('the disk');
  // Gives writes or removals that were started but not awaited the time to show up before the
  // comparison.
  await new Promise((resolve) => setTimeout(resolve, 20));
  reading.mockRestore();
  expect(new Map([...phone.values, ...[...phone.files].map(([name]) => [name, ''] as const)])).toEqual(before);
});

test('what could not be written is written with the next change', async () => {
  const phone = createTestPhone();
  const store = await open(phone);
  const full = jest.spyOn(phone.values, 'set').mockImplementation(() => {
    throw new Error('disk full');
  });
  store.messages.append('noor', row('1'));
  await expect(store.stored()).rejects.toThrow('disk full');
  full.mockRestore();
  // Changes another record on purpose: the message has to be written along with it, although
  // nothing touches its conversation again.
  store.timers.set('noor', 60);
  const later = await reopened(phone, store);
  expect(later.messages.has('noor', '1')).toBe(true);
});

test('a photo for which there is no room does not keep texts from being stored', async () => {
  const phone = createTestPhone();
  const store = await open(phone);
  jest.spyOn(phone.files, 'set').mockImplementation(() => {
    throw new Error('disk full');
  });
  store.messages.append('noor', row('photo', { media: store.files.keep({ mime: 'image/png', b64: 'AAAA' }) }));
  await expect(store.stored()).rejects.toThrow('disk full');
  store.messages.append('noor', row('text'));
  // Still fails because the photo cannot be written, yet the reopened store has both rows: the
  // error reports the file and does not hold back the records.
  await expect(store.stored()).rejects.toThrow('disk full');
  const later = await reopened(phone, store);
  expect(later.messages.rows('noor').map(({ id }) => id)).toEqual(['photo', 'text']);
});

describe('records of older installs', () => {
  const photo = { mime: 'image/png', b64: 'AAAA' };
  // One record holds all conversations, with photos inside their rows. Noor has 151 rows; theo has
  // an empty entry and two rows that do not survive the conversion.
  const whole = {
    noor: [...Array.from({ length: 150 }, (_, id) => row(`${id}`)), { ...row('photo'), media: photo }],
    theo: [null, row('lost', { system: 'undecryptable' }), row('gone', { expiresAt: 1000 })],
  };
  async function olderPhone() {
    const phone = createTestPhone();
    await phone.records.saveSecure('messages', whole);
    // Only noor has `changedAt`, the older way of noting a change, and so only noor gets a notice.
    await phone.records.saveSecure('safety', {
      noor: { changedAt: 5, changes: [5], checkedAt: 9 },
      theo: { changes: [1] },
    });
    return phone;
  }

  test('are split once, with their photos in files', async () => {
    const phone = await olderPhone();
    const parts: number[] = [];
    const store = await openChatStore(
      phone.store,
      'me',
      () => 1000,
      (part) => parts.push(part),
    );
    // Progress is counted in rows over all conversations: 151 of 153 after noor, as the empty
    // entry of theo does not count.
    expect(parts).toEqual([0, expect.closeTo(151 / 153, 2), 1]);
    // The 151 older rows and the notice about the changed key. The count stays the same after
    // another start, so the notice is not added twice.
    expect(store.messages.rows('noor')).toHaveLength(152);
    expect(store.messages.ids()).toEqual(['noor']);
    const media = store.messages.row('noor', 'photo')?.media;
    expect(media && (await store.files.read(media))).toEqual(photo);
    expect(recordNames(phone, 'me:messages')).not.toContain('sec:me:messages');

    // The key of this peer changed under a version that noted it in another way.
    expect(store.safety.get('noor')).toEqual({ changes: [5] });
    expect(store.messages.rows('noor').at(-1)).toMatchObject({ id: 'p-from-5.8', system: 'phoneChanged' });
    const later = await reopened(phone, store);
    expect(later.messages.rows('noor')).toHaveLength(152);
  });

  test('are whole again after a start that was cut short', async () => {
    const phone = await olderPhone();
    // Removal fails, so the older record is still there after the new ones were written. The next
    // start has to convert it again without doubling rows.
    const removing = jest.spyOn(phone.values, 'delete').mockImplementation(() => {
      throw new Error('the app has ended');
    });
    await expect(open(phone)).rejects.toThrow('the app has ended');
    removing.mockRestore();
    phone.restart();
    const store = await open(phone);
    expect(store.messages.rows('noor')).toHaveLength(152);
    await store.stored();
    // The first attempt may have left a file of its own; only the one that the row refers to may
    // remain.
    expect(phone.files.size).toBe(1);
  });
});

test('a wipe leaves nothing on the phone but empty records', async () => {
  const phone = createTestPhone();
  const store = await open(phone);
  store.messages.append('noor', row('secret', { media: store.files.keep({ mime: 'image/png', b64: 'AAAA' }) }));
  store.peers.set('noor', { handle: '@noor', colorIndex: 1 });
  store.waiting.hold('topic', 'id', { from: 'noor', text: 'text' });
  // Everything must be on the phone before the wipe, or the checks below would pass without
  // anything having been removed.
  await store.stored();
  await store.wipe();
  expect(phone.files.size).toBe(0);
  expect(recordNames(phone, 'messages/')).toEqual([]);
  const later = await reopened(phone, store);
  expect([later.messages.ids(), later.peers.ids(), later.groupsEnabled.get()]).toEqual([[], [], false]);
});

test('an envelope that waits in vain is given up after two months', async () => {
  const phone = createTestPhone();
  const day = 24 * 60 * 60 * 1000;
  const store = await open(phone);
  store.waiting.hold('topic', 'id', { from: 'noor', text: 'text' });
  // The age counts from the real time at which the envelope was held, not from the store's clock
  // of 1000, by which it would be too old already.
  const soon = await reopened(phone, store, Date.now() + 59 * day);
  expect([...soon.waiting.topics()]).toEqual(['topic']);
  // Opened from the store of day 59, which shows that a restart in between does not begin the two
  // months anew. The envelope's file has to go as well.
  const late = await reopened(phone, soon, Date.now() + 61 * day);
  await late.stored();
  expect([late.waiting.topics().size, phone.files.size]).toEqual([0, 0]);
});
