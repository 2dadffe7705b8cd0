import { wait } from '#/base/wait';
import { GroupKeyStore } from '../core/crypto/groupKeyStore';
import {
  groupMessageEnvelope,
  mediaChunkEnvelope,
  messageEnvelope,
  receiptEnvelope,
  senderKeyEnvelope,
} from '../core/envelope';
import { openWorld, type Person, until } from './testing/people';

let world: Awaited<ReturnType<typeof openWorld>>;
let noor: Person;
let device: Awaited<ReturnType<typeof world.linkDevice>>;
beforeAll(async () => {
  world = await openWorld();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => world.reset());
afterAll(() => world.close());

/** What a peer's own program may write, whatever it is. */
test('odd envelopes of a peer harm nothing, and all are acknowledged', async () => {
  noor = await world.open('noor');
  const theo = await world.open('theo');
  device = await world.linkDevice(theo);
  const key = { keyId: 'x', chainKey: '00'.repeat(32), signPub: '00'.repeat(32) };
  const envelope = (fields: object) => JSON.stringify(fields);
  const odd = [
    'no envelope',
    envelope({ k: 'm', id: '__proto__', body: 'from an odd id' }),
    envelope({ k: 'm', id: 'constructor', body: '' }),
    mediaChunkEnvelope({ id: 'damaged', seq: 0, total: 1, mime: 'image/png', data: '<svg onload=…>' }),
    mediaChunkEnvelope({ id: 'type', seq: 0, total: 1, mime: 'image/svg+xml;x', data: 'AAAA' }),
    envelope({ k: 'r', kind: 'd', ids: [null, 7, '__proto__'] }),
    envelope({ k: 'gm', u: { id: '__proto__', owner: theo.userId, members: [null, {}], epoch: 'x', kind: 'add' } }),
    envelope({ k: 'g', e: { g: '__proto__', from: theo.userId, kid: 'constructor' } }),
    envelope({ k: 'g', e: { g: 'g', from: theo.userId, kid: 'x', n: { toString: 1 } } }),
    envelope({ k: 'gsk', g: '__proto__', from: theo.userId, d: { keyId: 'x' } }),
    ...[5, 1.5].map((n) => envelope({ k: 'gsk', g: 'g', from: theo.userId, d: { ...key, n } })),
    envelope({ k: 'subj', v: 1, origin: 'hand', subject: null, ts: 1 }),
    envelope({ k: 'sync', to: 'u-ploy', m: messageEnvelope('x', 'not mine to say'), ts: 1 }),
    envelope({ k: 'acct', t: 'contact', c: { userId: 'u-ploy', handle: 'forged' } }),
    envelope({ k: 'unknown' }),
  ];
  for (const text of odd) await device.say(noor.userId, text);
  await device.say(noor.userId, messageEnvelope('last', 'the last one'));
  const rows = () => noor.chat.messagesFor(theo.userId);
  await until('all is there', () => rows().some(({ id }) => id === 'last'));
  expect(rows().map(({ text, media }) => media?.mime ?? text)).toEqual([
    'no envelope',
    'from an odd id',
    '',
    'image/jpeg',
    'the last one',
  ]);
  expect([noor.chat.messagesFor('u-ploy'), noor.chat.handleFor('u-ploy')]).toEqual([[], 'Someone']);
  let waiting = ['?'];
  while (waiting.length > 0) waiting = await world.waitingFrames();
  await noor.restart();
  expect(rows()).toHaveLength(5);
});

test('a receipt mends a row that was taken for lost', async () => {
  noor = await world.open('noor');
  const theo = await world.open('theo');
  device = await world.linkDevice(theo);
  // Fails at once, without a line to break.
  noor.chat.sendMedia(theo.userId, { mime: 'image/png', b64: 'A'.repeat(6_000_000) });
  const row = () => noor.chat.messagesFor(theo.userId).at(-1);
  expect(row()?.status).toBe('failed');
  await device.say(noor.userId, receiptEnvelope('d', [row()?.id ?? '']));
  await until('it reads delivered', () => row()?.status === 'delivered');
});

test('a stranger cannot fill the phone with what waits for a group, and a block removes it', async () => {
  noor = await world.open('noor');
  const theo = await world.open('theo');
  device = await world.linkDevice(theo);
  const from = theo.userId;
  const padding = 'x'.repeat(200_000);
  const key = { chainKey: '00'.repeat(32), n: 0, signPub: '00'.repeat(32) };
  const members = [from, noor.userId];
  const odd = Array.from({ length: 30 }, (_, count) => [
    { k: 'gsk', g: `g${count}`, from, d: { ...key, keyId: 'k', padding } },
    { k: 'gsk', g: `g${count}`, from, d: { ...key, keyId: padding } },
    { k: 'gm', u: { id: `g${count}`, owner: from, members, epoch: 0, kind: 'create', createdAt: padding, padding } },
    { k: 'subj', v: 1, origin: 'hand', subject: padding, ref: padding, ts: count },
  ]).flat();
  const texts = Array.from({ length: 110 }, (_, n) => ({
    k: 'g',
    e: { g: 'g', from, kid: 'k', n, nonce: '', ct: '', sig: '' },
  }));
  for (const envelope of [...odd, ...texts]) await device.say(noor.userId, JSON.stringify(envelope));
  await device.say(noor.userId, messageEnvelope('last', 'the last one'));
  await until('all is there', () => noor.chat.messagesFor(from).length > 0);
  await noor.engine.stored();
  const size = () => [...noor.phone.values.values()].reduce<number>((sum, value) => sum + String(value).length, 0);
  expect(size()).toBeLessThan(200_000);
  expect([noor.chat.groupInvites().length, noor.phone.files.size]).toEqual([20, 100]);

  await noor.chat.blockPeer(from);
  await noor.restart();
  expect([noor.chat.groupInvites().length, noor.phone.files.size]).toEqual([0, 0]);
  const keys = await noor.phone.store.of(noor.userId).loadSecure<{ recv: object }>('groupKeys');
  expect(keys?.recv).toEqual({});
});

test('what a dying line lost on its way to a desktop comes again, though the phone has it, and no row twice', async () => {
  noor = await world.open('noor');
  const theo = await world.open('theo');
  device = await world.linkDevice(theo);
  let isDying = true;
  const send = WebSocket.prototype.send;
  const sending = jest.spyOn(WebSocket.prototype, 'send').mockImplementation(function (this: WebSocket, data) {
    if (!isDying || JSON.parse(String(data)).toDevice !== device.deviceId) send.call(this, data);
  });
  noor.chat.send(theo.userId, 'where are you?');
  await until('the phone has it', () => noor.chat.messagesFor(theo.userId)[0]?.status === 'delivered');
  isDying = false;
  await world.control('relay/disconnect');
  await until('the desktop has it', () => device.texts.some(({ text }) => text === 'where are you?'));
  sending.mockRestore();
  expect(theo.chat.messagesFor(noor.userId)).toHaveLength(1);
});

test("a contact that is saved without a connection reaches the account's other device, also after a restart", async () => {
  noor = await world.open('noor');
  device = await world.linkDevice(noor);
  noor.auth.setActive(false);
  noor.chat.savePerson('u-theo', 'Theo');
  await wait(300);
  await noor.restart();
  await until('the device has it', () => device.envelopes.some(({ t, c }) => t === 'contact' && c.name === 'Theo'));
});

test('a group text whose key comes in the wrong order waits for the copy that opens it', async () => {
  noor = await world.open('noor');
  const theo = await world.open('theo');
  device = await world.linkDevice(theo);
  const group = noor.chat.createGroup([theo.userId]) ?? '';
  const keys = new GroupKeyStore();
  const early = senderKeyEnvelope(group, theo.userId, keys.distribution(group));
  const text = groupMessageEnvelope(keys.encrypt(group, theo.userId, 'I am here'));
  const late = senderKeyEnvelope(group, theo.userId, keys.distribution(group));
  for (const envelope of [late, text, early]) await device.say(noor.userId, envelope);
  await until('the text is there', () => noor.chat.groupMessagesFor(group).length > 0);
  expect(noor.chat.groupMessagesFor(group)).toMatchObject([{ text: 'I am here', sender: theo.userId }]);
});

test("a member's file cannot take the place of another member's next message", async () => {
  noor = await world.open('noor');
  const theo = await world.open('theo');
  device = await world.linkDevice(theo);
  const group = noor.chat.createGroup([theo.userId]) ?? '';
  const file = (id: string) => mediaChunkEnvelope({ id, g: group, seq: 0, total: 1, mime: 'image/png', data: 'AAAA' });
  const own = `gx:${theo.userId}:1:a`;
  for (const id of [`${group}:u-ploy:k:7`, 'gx:u-ploy:1:a', own]) await device.say(noor.userId, file(id));
  await until('his own is there', () => noor.chat.groupMessagesFor(group).length > 0);
  expect(noor.chat.groupMessagesFor(group).map(({ id }) => id)).toEqual([own]);
});
