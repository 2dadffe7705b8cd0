import { WebSocket } from 'ws';
import type { Person } from '../people.ts';
import { startForTest, type TestServer } from '../testing.ts';

let standIn: TestServer;
beforeAll(async () => {
  standIn = await startForTest();
});
beforeEach(() => standIn.ask('POST', '/control/reset'));
afterAll(() => standIn.server.close());

/** A person's messenger session, and sockets of their devices. */
async function enter(username: string) {
  const askMain = standIn.askAs((await standIn.signIn(username)).accessToken);
  const { body } = await askMain('POST', '/launcher/handoff-token', { targetApp: 'messenger' });
  const answer = await standIn.ask('POST', '/messenger/messages/auth/handoff', { token: body.token });
  const { session, userId } = answer.body;
  const ask = standIn.askAs(session);
  const address = `${standIn.server.url.replace('http', 'ws')}/messenger/relay?token=${session}`;

  return {
    session: answer.body,
    askMain,
    userId: userId as string,
    ask: (method: string, path: string, data?: unknown) => ask(method, `/messenger${path}`, data),
    connect: (query = '') => connect(address + query),
  };
}

async function connect(address: string) {
  const socket = new WebSocket(address);
  const frames: { type: string; id: string; src?: string; ciphertext?: string }[] = [];
  const closed = new Promise<number>((resolve) => socket.on('close', resolve));
  socket.on('message', (data) => frames.push(JSON.parse(String(data))));
  await new Promise((resolve, reject) => socket.on('open', resolve).on('error', reject));
  return {
    closed,
    frames,
    say: (frame: object) => socket.send(JSON.stringify(frame)),
    async next(count = 1) {
      while (frames.length < count) await new Promise((resolve) => setTimeout(resolve, 2));
      return frames.splice(0, count);
    },
    leave: () => {
      socket.close();
      return closed;
    },
  };
}

const keys = (owner: string, ids: number[] = []) => ({
  identityKey: JSON.stringify({ idSign: `${owner}-sign`, idDh: `${owner}-dh` }),
  signedPreKey: JSON.stringify({ spk: `${owner}-spk`, sig: 'sig' }),
  oneTimePreKeys: ids.map((id) => JSON.stringify({ id, pub: `${owner}-${id}` })),
});
const device = (deviceId: string, owner = deviceId, more = {}) => ({ deviceId, cert: '', ...keys(owner), ...more });

describe('relay', () => {
  it('offers a frame until it is acknowledged, under an id of its own and its sender’s name', async () => {
    const [marisol, noor] = [await enter('marisol'), await enter('noor')];
    const from = await marisol.connect();
    for (const ciphertext of ['one', 'two'])
      from.say({ type: 'send', to: noor.userId, ciphertext, id: 'same', src: 'forged' });

    const first = await noor.connect('&device=n1&primary=1');
    const offered = await first.next(2);
    expect(offered.map(({ ciphertext, src }) => [ciphertext, src])).toEqual([
      ['one', marisol.userId],
      ['two', marisol.userId],
    ]);
    expect(new Set(offered.map(({ id }) => id)).size).toBe(2);
    first.say({ type: 'recv', id: offered[0]?.id });
    await first.leave();

    const second = await noor.connect('&device=n1&primary=1');
    expect((await second.next()).map(({ ciphertext }) => ciphertext)).toEqual(['two']);
  });

  it('brings a frame without a device to the first device only', async () => {
    const [marisol, noor] = [await enter('marisol'), await enter('noor')];
    await noor.ask('POST', '/messages/devices/link-request', { deviceId: 'u-noor.2', ...keys('second') });
    await noor.ask('POST', '/messages/devices/approve', { deviceId: 'u-noor.2', cert: 'good' });
    await noor.ask('POST', '/messages/devices/keys', device('u-noor.2', 'second', { cert: 'good' }));
    const [phone, tablet] = [await noor.connect('&device=u-noor.1&primary=1'), await noor.connect('&device=u-noor.2')];
    const from = await marisol.connect();
    from.say({ type: 'send', to: noor.userId, ciphertext: 'for the phone' });
    from.say({ type: 'send', to: noor.userId, ciphertext: 'for the tablet', toDevice: 'u-noor.2' });

    expect((await phone.next())[0]?.ciphertext).toBe('for the phone');
    expect((await tablet.next())[0]?.ciphertext).toBe('for the tablet');
    expect([...phone.frames, ...tablet.frames]).toEqual([]);
  });

  it('pushes once for a message to somebody who is away', async () => {
    const [marisol, noor] = [await enter('marisol'), await enter('noor')];
    await noor.askMain('POST', '/notifications/devices', { token: 'phone' });
    const phone = await standIn.listen('phone');
    const from = await marisol.connect();
    for (const toDevice of ['a', 'b'])
      from.say({ type: 'send', to: noor.userId, ciphertext: 'x', toDevice, id: 'm1', notify: true });
    from.say({ type: 'send', to: noor.userId, ciphertext: 'x', callKind: 'call', cid: 'c1' });

    expect(await phone.next()).toEqual({ event_type: 'messages.new_message', thread_id: marisol.userId });
    expect(await phone.next()).toEqual({
      event_type: 'messages.incoming_call',
      call_id: 'c1',
      thread_id: marisol.userId,
    });
    phone.stop();
  });

  it('says when a frame that it offered has expired', async () => {
    const [marisol, noor] = [await enter('marisol'), await enter('noor')];
    const to = await noor.connect('&device=n1&primary=1');
    (await marisol.connect()).say({ type: 'send', to: noor.userId, ciphertext: 'x' });
    const [frame] = await to.next();
    await standIn.ask('POST', '/control/clock', { offsetMs: 31 * 86_400_000 });
    expect(await to.next()).toEqual([{ type: 'expired', id: frame?.id }]);
  });
});

describe('devices', () => {
  it('lets another phone replace the first device and all that it vouched for', async () => {
    const noor = await enter('noor');
    await noor.ask('POST', '/messages/devices/keys', device('u-noor.1'));
    await noor.ask('POST', '/messages/devices/link-request', { deviceId: 'u-noor.2', ...keys('second') });
    expect(
      (await noor.ask('POST', '/messages/devices/keys', device('u-noor.2', 'second', { cert: 'good' }))).status,
    ).toBe(403);
    const early = await noor.connect('&device=u-noor.2');
    expect(await early.closed).toBe(4005);
    await noor.ask('POST', '/messages/devices/approve', { deviceId: 'u-noor.2', cert: 'good' });
    await noor.ask('POST', '/messages/devices/keys', device('u-noor.2', 'second', { cert: 'good' }));
    const old = [await noor.connect('&device=u-noor.1&primary=1'), await noor.connect('&device=u-noor.2')];

    const next = await noor.connect('&device=u-noor.3&primary=1');
    await noor.ask('POST', '/messages/devices/keys', device('u-noor.3'));
    expect(await Promise.all(old.map(({ closed }) => closed))).toEqual([4003, 4003]);
    expect(await (await noor.connect('&device=u-noor.1&primary=1')).closed).toBe(4003);
    const { body } = await noor.ask('GET', '/messages/devices/u-noor/bundles');
    expect(body.devices.map(({ deviceId }: { deviceId: string }) => deviceId)).toEqual(['u-noor.3']);
    await next.leave();
  });

  it('hands out each one-time key once, also when its owner offers it again', async () => {
    const [marisol, noor] = [await enter('marisol'), await enter('noor')];
    const claim = async () => (await marisol.ask('POST', '/messages/devices/u-noor/u-noor.1/claim')).body.oneTimePreKey;
    const fetched = async () => (await marisol.ask('GET', '/keys/u-noor')).body.oneTimePreKey;
    const offer = async () => {
      await noor.ask('POST', '/keys', keys('noor', [0, 2]));
      await noor.ask('POST', '/messages/devices/keys', { ...device('u-noor.1', 'noor'), ...keys('noor', [1, 3]) });
    };

    await offer();
    const given = [await claim(), await fetched()];
    await offer();
    given.push(await claim(), await fetched());
    expect(given.map((text) => JSON.parse(text).id)).toEqual([1, 0, 3, 2]);
    expect([await claim(), await fetched()]).toEqual([undefined, undefined]);
  });

  it('plays another device that asks to be let in and shows a code', async () => {
    const noor = await enter('noor');
    const control = async (method: string, path = '', body?: object) =>
      (await standIn.ask(method, `/control/linked-devices${path}`, body)).body;
    const key = 'ab'.repeat(32);
    const identityKey = JSON.stringify({ idSign: key, idDh: key });
    await noor.ask('POST', '/messages/devices/keys', { ...device('u-noor.1'), identityKey });
    const asked = await control('POST', '', { username: 'noor' });
    expect(asked).toMatchObject({ status: 'pending', code: expect.stringMatching(/^\d{6}$/), texts: [] });
    const { body } = await noor.ask('GET', '/messages/devices/link-requests');
    expect(body.requests).toMatchObject([{ deviceId: asked.deviceId, label: 'Desktop' }]);
    await noor.ask('POST', '/messages/devices/reject', { deviceId: asked.deviceId });
    let shown = asked;
    while (shown.status === 'pending') shown = await control('GET', `/${asked.deviceId}`);
    expect(shown).toMatchObject({ status: 'rejected', historyEnded: false });
  });

  it('takes no device of another account', async () => {
    const noor = await enter('noor');
    expect((await noor.ask('POST', '/messages/devices/keys', device('u-marisol.1'))).status).toBe(403);
  });
});

it('lets people pick a handle once and be found by it while they wish', async () => {
  const [imani, noor] = [await enter('imani'), await enter('noor')];
  expect(imani.session.username).toBeUndefined();
  const check = async (handle: string) => (await imani.ask('GET', `/messages/username/check?u=${handle}`)).body.status;
  expect([await check('noor'), await check('support'), await check('a__b'), await check('imani')]).toEqual([
    'taken',
    'reserved',
    'invalid',
    'available',
  ]);

  await imani.ask('POST', '/messages/username', { username: 'imani' });
  const resolve = () => noor.ask('GET', '/messages/resolve?username=imani');
  expect((await resolve()).body.userId).toBe(imani.userId);
  await imani.ask('POST', '/messages/findable', { on: false });
  expect((await resolve()).status).toBe(404);
});

it('lets nobody find a newcomer by username until she allows it', async () => {
  const { people } = standIn.server.world;
  people.add({ ...people.all()[0], id: 'robin', username: 'robin', email: 'robin@example.com' } as Person);
  expect((await enter('robin')).session.findable).toBe(false);
});
