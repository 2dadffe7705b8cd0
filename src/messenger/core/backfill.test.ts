import {
  type BackfillItem,
  type BackfillMessage,
  type BackfillSource,
  enumerateBackfill,
  itemFrames,
  totalFrames,
} from './backfill';
import type { ContactSyncRecord } from './envelope';

const day = 86_400_000;
const snapshot = 1000 * day;
const b64 = 'x'.repeat(300000);
const text = (id: string, more: Partial<BackfillMessage> = {}): BackfillMessage => ({
  id,
  out: true,
  ts: snapshot - day,
  text: id,
  ...more,
});
const photo = (id: string, ts: number) => text(id, { text: '', ts, media: { mime: 'image/png', size: 225000 } });

const nothing = { contacts: [], conversations: [], groups: [], groupConversations: [], receivingChains: {} };
const list = (source: Partial<BackfillSource<BackfillMessage>>) =>
  enumerateBackfill({ ...nothing, ...source }, snapshot, snapshot);
const framesOf = (items: BackfillItem<BackfillMessage>[]) =>
  items.flatMap((item) => itemFrames(item, snapshot, b64)).map((frame) => JSON.parse(frame));

test('the data alone decide the order', () => {
  const contact = (userId: string) => ({ userId, handle: userId }) as ContactSyncRecord;
  const items = list({
    contacts: [contact('b'), contact('a'), contact('B')],
    conversations: [
      ['zoe', [text('z')]],
      ['Ada', [text('2'), text('1'), text('0', { ts: snapshot })]],
      ['Adam', [text('3')]],
    ],
  });
  expect(framesOf(items).map(({ c, m }) => c?.userId ?? JSON.parse(m).id)).toEqual([
    'B',
    'a',
    'b',
    '1',
    '2',
    '0',
    '3',
    'z',
  ]);
});

test('leaves behind what a new device must not show', () => {
  const messages = [
    text('later', { ts: snapshot + 1 }),
    text('notice', { system: 'phoneChanged' }),
    text('failed', { status: 'failed' }),
    text('spent', { oneTime: true, spent: true }),
    text('once for me', { oneTime: true, out: false }),
    text('gone', { expiresAt: snapshot }),
    text('', { id: 'empty' }),
    photo('old photo', snapshot - 90 * day - 1),
    photo('photo at the edge', snapshot - 90 * day),
    text('old text', { ts: snapshot - 900 * day }),
    text('once from me', { oneTime: true }),
    text('leaving', { expiresAt: snapshot + 1500, forwarded: true }),
  ];
  const frames = framesOf(list({ conversations: [['noor', messages]] }));
  expect(frames.map(({ m, c }) => (m ? JSON.parse(m) : JSON.parse(c).id))).toEqual([
    { k: 'm', id: 'old text', body: 'old text' },
    ...Array(3).fill('photo at the edge'),
    { k: 'm', id: 'leaving', body: 'leaving', dm: 2, fw: 1 },
    { k: 'm', id: 'once from me', body: 'once from me', ot: 1 },
  ]);
});

test('a group brings its record, the keys of its members, and its messages with their authors', () => {
  const group = { id: 'g', owner: 'me', members: ['me', 'noor'], epoch: 1, createdAt: 1, name: 'Us' };
  const chain = { keyId: 'k', chainKey: 'c', recvN: 1, signPub: 's', skipped: {} };
  const messages = [
    text('hi', { sender: 'noor', out: false, oneTime: false }),
    { ...photo('p', snapshot), oneTime: true, status: 'read' as const },
  ];
  const items = list({
    groups: [{ ...group, id: 'later' }, group],
    groupConversations: [
      ['g', messages],
      ['left', messages],
    ],
    receivingChains: { g: { noor: { k: chain }, left: {} } },
  });
  expect(items.map(({ kind, frames }) => [kind, frames])).toEqual([
    ['group', 1],
    ['groupKeys', 1],
    ['groupMessage', 1],
    ['groupMessage', 3],
    ['group', 1],
  ]);
  expect(totalFrames(items)).toBe(7);
  const frames = framesOf(items);
  expect(frames[1]).toEqual({ k: 'acct', t: 'grecv', gid: 'g', member: 'noor', chains: { k: chain } });
  expect(frames[2]).toEqual({
    k: 'acct',
    t: 'gm',
    gid: 'g',
    out: 0,
    m: expect.any(String),
    ts: snapshot - day,
    sender: 'noor',
  });
  expect(frames[4]).toMatchObject({ t: 'gx', out: 1, st: 'read' });
  expect(JSON.parse(frames[4].c)).toEqual({
    k: 'x',
    id: 'p',
    seq: 1,
    total: 3,
    mime: 'image/png',
    data: 'x'.repeat(131072),
  });
});
