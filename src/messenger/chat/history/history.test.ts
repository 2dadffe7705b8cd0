import {
  acctBeginEnvelope,
  acctContactEnvelope,
  acctDoneEnvelope,
  acctGroupMetaEnvelope,
  acctMediaChunkEnvelope,
  acctTextEnvelope,
  mediaChunkEnvelope,
  messageEnvelope,
} from '../../core/envelope';
import { openWorld, type Person, until } from '../testing/people';

let world: Awaited<ReturnType<typeof openWorld>>;
let noor: Person;
let theo: Person;
beforeAll(async () => {
  world = await openWorld();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});
beforeEach(async () => {
  [noor, theo] = [await world.open('noor'), await world.open('theo')];
  for (const text of ['one', 'two', 'three']) {
    theo.chat.send(noor.userId, text);
    await until(`"${text}" is there`, () => noor.chat.messagesFor(theo.userId).at(-1)?.text === text);
  }
});
afterEach(() => world.reset());
afterAll(() => world.close());

async function link() {
  const device = await world.linkDevice(noor);
  const items = () => device.envelopes.filter(({ k }) => k === 'acct');
  return { ...device, items, isDone: () => items().some(({ t }) => t === 'done') };
}

test('a new device gets contacts, messages, photos and groups, and the next one waits for its turn', async () => {
  const photo = { mime: 'image/png', b64: Buffer.alloc(200_000, 7).toString('base64') };
  noor.chat.sendMedia(theo.userId, photo);
  noor.chat.savePerson(theo.userId, 'Theo');
  const group = noor.chat.createGroup([theo.userId]) ?? '';
  noor.chat.nameGroup(group, 'Us');
  const [first, second] = [await link(), await link()];
  await until('the photo has left', () => noor.chat.messagesFor(theo.userId).at(-1)?.status !== 'sending');

  noor.chat.linking.startBackfill(first.deviceId);
  noor.chat.linking.startBackfill(second.deviceId);
  await until('it is sent', () => noor.chat.backfillSend?.deviceId === first.deviceId);
  await until('both have it', () => first.isDone() && second.isDone());
  const items = first.items();
  expect(items.map(({ t }) => t)).toEqual(['begin', 'contact', 'm', 'm', 'm', 'x', 'x', 'x', 'gmeta', 'done']);
  expect(items[0].total).toBe(items.length - 2);
  expect(items[1].c).toMatchObject({ userId: theo.userId, name: 'Theo', saved: true });
  expect(items[8].g).toMatchObject({ id: group, name: 'Us' });
  expect(second.items().map(({ t }) => t)).toEqual(items.map(({ t }) => t));
  await until('it is over', () => noor.chat.backfillSend === null);
});

test('a new device gets what arrives between its approval and its first connection', async () => {
  const device = await world.linkDevice(noor, (id) => {
    noor.chat.linking.startBackfill(id);
    theo.chat.send(noor.userId, 'meanwhile');
  });
  await until('it has the text', () => device.texts.some(({ text }) => text === 'meanwhile'));
});

test('an interrupted transfer goes on after its last item, also where others have expired meanwhile', async () => {
  const device = await link();
  const rows = noor.chat.messagesFor(theo.userId);
  // The contact and two messages were sent; the first one is gone.
  const last = ['1', theo.userId, String(rows[1]?.ts).padStart(15, '0'), rows[1]?.id].join('\u0000');
  const cursor = { deviceId: device.deviceId, snapshot: Date.now(), cursor: 3, last };
  await noor.phone.records.savePlain('backfill.transfer', cursor);
  await noor.restart();
  await until('it is done', device.isDone);
  expect(device.items().map(({ t, m }) => (m ? JSON.parse(m).body : t))).toEqual(['three', 'done']);
});

test('what a dead connection has taken along is sent again', async () => {
  const device = await link();
  await world.control('relay/lose', { forMs: 3000 });
  noor.chat.linking.startBackfill(device.deviceId);
  await until('it is done', device.isDone);
  expect(device.items().map(({ t }) => t)).toEqual(['begin', 'contact', 'm', 'm', 'm', 'done']);
});

test('history from another device is filed as if it had always been there', async () => {
  const device = await link();
  const tell = device.tellOthers;
  await tell(acctBeginEnvelope(5));
  const contact = { userId: 'u-ploy', handle: '@ploy', colorIndex: 2, firstContactAt: 5, lastTalkedAt: 9 };
  await tell(acctContactEnvelope({ ...contact, saved: true, name: 'Ploy' }));
  await tell(acctTextEnvelope(theo.userId, 1, messageEnvelope('old', 'long ago'), 1000, 'read'));
  const b64 = Buffer.alloc(9, 7).toString('base64');
  const part = (seq: number, data: string) =>
    acctMediaChunkEnvelope(
      theo.userId,
      0,
      mediaChunkEnvelope({ id: 'p', seq, total: 2, mime: 'image/png', data }),
      2000,
    );
  await tell(part(1, b64.slice(4)));
  await tell(part(0, b64.slice(0, 4)));
  const group = { id: 'g', owner: theo.userId, members: [noor.userId, theo.userId], epoch: 3, createdAt: 1 };
  await tell(acctGroupMetaEnvelope({ ...group, name: 'Us' }));
  await tell(acctGroupMetaEnvelope({ ...group, epoch: 2, members: [noor.userId], name: 'Them' }));
  await until('it is counted', () => noor.chat.backfillRecv?.received === 6);
  await tell(acctDoneEnvelope());

  const rows = noor.chat.messagesFor(theo.userId);
  expect(rows.map(({ id, text }) => text || id)).toEqual(['long ago', 'p', 'one', 'two', 'three']);
  expect(rows[0]).toMatchObject({ out: true, status: 'read', ts: 1000 });
  expect(noor.chat.personFor('u-ploy')).toMatchObject({ name: 'Ploy', saved: true, lastTalkedAt: 9 });
  expect([noor.chat.groupFor('g'), noor.chat.groupName('g')]).toEqual([group, 'Us']);
  await until('the screens are back', () => noor.chat.backfillRecv === null);

  // No backup brings back whom she removes on the other device.
  await tell(acctContactEnvelope({ ...contact, saved: false, name: '' }));
  await until('she is removed here, too', () => noor.chat.removedPeople().includes('u-ploy'));
});
