import {
  createListedInstall,
  createTestBackEnd,
  createTestClock,
  createTestInstall,
  forgeHandshake,
  type TestInstall,
} from '../../testing';
import { encrypt } from '../chains';
import { unpackBundle } from '../handshake';
import type { OutboundFrame } from './encryptor';
import type { TrustPin } from './pinStore';

beforeEach(() => {
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});

async function meet(...names: string[]) {
  const backEnd = createTestBackEnd();
  const clock = createTestClock();
  const people: TestInstall[] = [];
  for (const name of names) people.push(await createListedInstall(backEnd, name, { clock }));
  // In the text order of their device ids: of two, the first one's handshake wins.
  const [first, second, ...others] = people.sort((one, other) => (one.id < other.id ? -1 : 1));
  return { backEnd, clock, first: first as TestInstall, second: second as TestInstall, others };
}

async function write(from: TestInstall, to: TestInstall, text: string) {
  const frames = await from.manager.encryptToAll(to.user, text);
  const frame = frames.find(({ toDevice }) => !toDevice || toDevice === to.id) as OutboundFrame;
  from.clock.time += 1;
  return { ...frame, sentAt: from.clock.time };
}

async function exchange(one: TestInstall, other: TestInstall) {
  expect(await other.receive(await write(one, other, 'ping'), one)).toEqual({ peerId: one.user, text: 'ping' });
  expect(await one.receive(await write(other, one, 'pong'), other)).toEqual({ peerId: other.user, text: 'pong' });
}

const change = (frame: OutboundFrame, edit: (message: Record<string, unknown>) => void) => {
  const message = JSON.parse(frame.ciphertext);
  edit(message);
  return { ...frame, ciphertext: JSON.stringify(message) };
};
const headerOf = (frame: OutboundFrame) => JSON.parse(frame.ciphertext).x3dh;
const names = (install: TestInstall) => install.heard.diagnostics.map(([name]) => name);

test('what is not from whom it says, or is no message at all, goes no further', async () => {
  const { first, second } = await meet('ann', 'bob');
  const frame = await write(first, second, 'hello');
  expect(await second.manager.onCiphertext('no json', first.user)).toBeNull();
  expect(await second.manager.onCiphertext('{"n":1}', first.user)).toBeNull();
  const rejected = { peerId: first.user, rejected: 'sender_stamp' };
  expect(await second.manager.onCiphertext(frame.ciphertext, 'eve')).toEqual(rejected);
  expect(await second.manager.onCiphertext(frame.ciphertext)).toEqual(rejected);
  expect(second.heard.diagnostics.slice(-2)).toEqual([
    ['sender_stamp_mismatch', {}],
    ['sender_stamp_mismatch', { reason: 'missing' }],
  ]);
  expect(await second.receive(frame, first)).toEqual({ peerId: first.user, text: 'hello' });
});

test('the handshake goes with every message until the peer has answered', async () => {
  const { backEnd, first, second } = await meet('ann', 'bob');
  const [one, two] = [await write(first, second, 'one'), await write(first, second, 'two')];
  expect(headerOf(two)).toEqual(headerOf(one));
  expect(await second.receive(two, first)).toEqual({ peerId: first.user, text: 'two' });
  expect(await second.receive(one, first)).toEqual({ peerId: first.user, text: 'one' });
  await first.receive(await write(second, first, 'answer'), second);
  expect(headerOf(await write(first, second, 'three'))).toBeUndefined();

  // The one-time key is used up and replaced.
  await new Promise((resolve) => setTimeout(resolve, 5));
  const offered = backEnd.account(second.user)?.oneTimePreKeys.map((key) => JSON.parse(key).id);
  expect(second.manager.engine.packBundle().oneTimePreKeys.map((key) => JSON.parse(key).id)).not.toContain(
    headerOf(one).opkId,
  );
  expect(offered).toContain(20);
});

test('messages are opened in the order in which they came, however busy the phone is', async () => {
  const { first, second } = await meet('ann', 'bob');
  const frames: OutboundFrame[] = [];
  for (let count = 0; count < 9; count += 1) frames.push(await write(first, second, `${count}`));
  const late = frames.splice(6);
  const read: string[] = [];
  async function take({ ciphertext }: OutboundFrame) {
    const result = await second.manager.onCiphertext(ciphertext, first.user);
    if (result && 'text' in result) read.push(result.text);
    const end = performance.now() + 30;
    while (performance.now() < end);
    // From now on the sender is known, and needs no check.
    await Promise.all(late.splice(0).map(take));
  }
  await Promise.all(frames.map(take));
  expect(read.join('')).toBe('012345678');
});

test('two people who begin at once read each other and end up in one session', async () => {
  const { first, second } = await meet('ann', 'bob');
  const [fromFirst, fromSecond] = [await write(first, second, 'me first'), await write(second, first, 'no, me')];
  expect(await first.receive(fromSecond, second)).toEqual({ peerId: second.user, text: 'no, me' });
  // The first one's handshake stands, as every client has it.
  expect(headerOf(await write(first, second, 'more'))).toEqual(headerOf(fromFirst));
  expect(await second.receive(fromFirst, first)).toEqual({ peerId: first.user, text: 'me first' });
  expect(headerOf(await write(second, first, 'more'))).toBeUndefined();
  await exchange(first, second);
  const [[, one] = []] = first.manager.sessions.all();
  const [[, other] = []] = second.manager.sessions.all();
  expect(one?.s.sendCk).toBe(other?.s.recvCk);
  expect([first.heard.changed, second.heard.changed]).toEqual([[], []]);
});

describe('a message that comes again', () => {
  test('is a repeat, with its handshake and without, and costs nothing', async () => {
    const { first, second } = await meet('ann', 'bob');
    const begun = await write(first, second, 'one');
    await second.receive(begun, first);
    const answer = await write(second, first, 'two');
    await first.receive(answer, second);
    const later = await write(first, second, 'three');
    await second.receive(later, first);

    const repeat = { peerId: first.user, rejected: 'repeat' };
    expect(await second.receive(begun, first)).toEqual(repeat);
    expect(await second.receive(later, first)).toEqual(repeat);
    expect(await first.receive(answer, second)).toEqual({ peerId: second.user, rejected: 'repeat' });
    await second.restart();
    expect(await second.receive(begun, first)).toEqual(repeat);
    expect([names(second), second.heard.reestablished]).toEqual([[], []]);
    await exchange(first, second);
  });

  test('is a repeat even if its session has been replaced since', async () => {
    const { clock, first, second } = await meet('ann', 'bob');
    await exchange(first, second);
    const old = await write(first, second, 'old');
    await second.receive(old, first);
    clock.time += 60000;
    const broken = change(await write(first, second, 'broken'), (message) =>
      Object.assign(message, { ct: '00'.repeat(40) }),
    );
    await second.receive(broken, first);
    expect(await second.receive(broken, first)).toMatchObject({ undecryptable: true, ping: expect.any(String) });
    expect(await second.receive(old, first)).toEqual({ peerId: first.user, rejected: 'repeat' });
  });

  test('is a repeat under the name of another device, too, where no one-time key is used up by it', async () => {
    const { backEnd, first, second } = await meet('ann', 'bob');
    const claim = backEnd.rest.claimDevicePreKey;
    backEnd.rest.claimDevicePreKey = async (...key) => ({ ...(await claim(...key)), oneTimePreKey: undefined });
    const begun = await write(first, second, 'one');
    expect(await second.receive(begun, first)).toMatchObject({ text: 'one' });
    const renamed = change(begun, (message) => Object.assign(message, { fromDevice: `${first.user}.0` }));
    expect(await second.receive(renamed, first)).toEqual({ peerId: first.user, rejected: 'repeat' });
  });

  test('is a repeat even if more came since than are remembered one by one', async () => {
    const { first, second } = await meet('ann', 'bob');
    await exchange(first, second);
    const frames: Awaited<ReturnType<typeof write>>[] = [];
    for (let count = 0; count < 350; count += 1) frames.push(await write(first, second, `photo, part ${count}`));
    // One of them is late, so that the numbers say less than there were messages in between.
    frames.push(...frames.splice(10, 1));
    for (const frame of frames) expect(await second.receive(frame, first)).toMatchObject({ text: expect.any(String) });
    for (const frame of frames) {
      expect(await second.receive(frame, first)).toEqual({ peerId: first.user, rejected: 'repeat' });
    }
    expect([names(second), second.heard.reestablished]).toEqual([[], []]);
  });

  test.each([5, 150])('is told from a new one with the same number, after %i messages', async (before) => {
    const { first, second } = await meet('ann', 'bob');
    for (let round = 0; round < before; round += 1) await exchange(first, second);
    const stored = [...second.phone.values];
    await first.manager.deleteSession(second.user);
    await exchange(first, second);

    // The phone loses what it stored last, and with it the session in which the other one goes on writing.
    for (const [name, value] of stored) second.phone.values.set(name, value);
    await second.restart();
    const lost = { peerId: first.user, undecryptable: true };
    expect(await second.receive(await write(first, second, 'help'), first)).toMatchObject(lost);
    const healed = await second.receive(await write(first, second, 'help!'), first);
    expect(healed).toMatchObject({ ...lost, ping: expect.any(String) });
    await first.receive({ ciphertext: (healed as { ping: string }).ping }, second);
    await exchange(first, second);
  });
});

describe('when the app ends before a text is filed', () => {
  test.each([
    ['a first message, with its handshake', 0],
    ['a later one', 2],
  ])('%s gives the text once more', async (_, before) => {
    const { first, second } = await meet('ann', 'bob');
    for (let round = 0; round < before; round += 1) await exchange(first, second);
    const frame = await write(first, second, 'I am not safe');
    const open = () => second.manager.onCiphertext(frame.ciphertext, first.user);
    const found = { peerId: first.user, text: 'I am not safe' };
    expect(await open()).toMatchObject(found);
    // While the chats are at it, nothing is given twice and nothing may be acknowledged.
    expect(await open()).toBeNull();
    // Writing meanwhile stores the session, too.
    await second.manager.encryptToAll(first.user, 'where are you?');

    await second.restart();
    const again = await open();
    expect(again).toMatchObject(found);
    if (again && 'text' in again) await again.filed();
    expect(second.manager.engine.packBundle().oneTimePreKeys.map((key) => JSON.parse(key).id)).not.toContain(
      headerOf(frame)?.opkId,
    );
    expect(await open()).toEqual({ peerId: first.user, rejected: 'repeat' });
    await second.restart();
    expect(await open()).toEqual({ peerId: first.user, rejected: 'repeat' });
    expect(second.manager.sessions.all().map(([, { s }]) => s.skipped)).toEqual([{}]);
    await exchange(first, second);
  });
});

test('a session that keeps failing is begun anew, and what was on its way is still read', async () => {
  const { clock, first, second } = await meet('ann', 'bob');
  await exchange(first, second);
  clock.time += 60000;
  const onItsWay = await write(first, second, 'on its way');
  const broken = change(await write(first, second, 'broken'), (message) => Object.assign(message, { n: 5000 }));
  const failed = { peerId: first.user, undecryptable: true, prePhone: false };
  expect(await second.receive(broken, first)).toEqual(failed);
  const healed = await second.receive(broken, first);
  expect(healed).toEqual({ ...failed, ping: expect.any(String), pingDevice: first.id });
  expect(second.heard.reestablished).toEqual([first.user]);
  // At most one attempt in a quarter of a minute.
  expect(await second.receive(broken, first)).toEqual(failed);

  expect(await second.receive(onItsWay, first)).toEqual({ peerId: first.user, text: 'on its way' });
  const ping = (healed as { ping: string }).ping;
  expect(await first.receive({ ciphertext: ping }, second)).toEqual({ peerId: second.user, text: '{"k":"ignore"}' });
  expect(first.heard.reestablished).toEqual([second.user]);
  await exchange(first, second);
  await exchange(second, first);
});

test('a peer who hears of none of the new sessions is read all the same', async () => {
  const { clock, first, second } = await meet('ann', 'bob');
  await exchange(first, second);
  for (let round = 0; round < 3; round += 1) {
    clock.time += 60000;
    await first.manager.renewSessions(second.user);
    await write(first, second, 'dropped on the way');
  }
  const late = await write(second, first, 'late');
  expect(await first.receive(await write(second, first, 'help'), second)).toEqual({
    peerId: second.user,
    text: 'help',
  });
  await exchange(first, second);
  expect(await first.receive(late, second)).toEqual({ peerId: second.user, text: 'late' });
});

test('a handshake whose one-time key is gone is met with a new one', async () => {
  const { first, second } = await meet('ann', 'bob');
  const frame = await write(first, second, 'lost');
  await second.manager.engine.consumeOpk(headerOf(frame).opkId);
  const result = await second.receive(frame, first);
  expect(result).toMatchObject({ undecryptable: true, ping: expect.any(String) });
  expect(second.heard.diagnostics).toContainEqual([
    'missing_opk',
    { route: 'device', hadX3dh: true, opkFound: false, reestablished: true },
  ]);
  await first.receive({ ciphertext: (result as { ping: string }).ping }, second);
  await exchange(first, second);
});

test('a text that was opened is delivered even when the phone cannot store the session', async () => {
  const { first, second } = await meet('ann', 'bob');
  const [one, two] = [await write(first, second, 'one'), await write(first, second, 'two')];
  const saving = jest.spyOn(second.phone.records, 'saveSecure').mockRejectedValue(new Error('disk full'));
  expect(await second.receive(one, first)).toEqual({ peerId: first.user, text: 'one' });
  saving.mockRestore();
  expect(await second.receive(two, first)).toEqual({ peerId: first.user, text: 'two' });
  await second.restart();
  expect(await second.receive(one, first)).toEqual({ peerId: first.user, rejected: 'repeat' });
});

test('a listener that fails does not cost the message', async () => {
  const { first, second } = await meet('ann', 'bob');
  jest.spyOn(console, 'error').mockImplementation(() => {});
  second.heard.diagnostics.push = () => {
    throw new Error('broken listener');
  };
  expect(await second.receive(await write(first, second, 'hello'), first)).toMatchObject({ text: 'hello' });
});

test('after a reinstall old messages are known to be from before, all of them', async () => {
  const { backEnd, clock, first, second } = await meet('ann', 'bob');
  await exchange(first, second);
  const old = [await write(first, second, 'one'), await write(first, second, 'two')];
  const fresh = createTestInstall(backEnd, second.user, { clock });
  for (const frame of old) {
    const sameDevice = change(frame, (message) => Object.assign(message, { fromDevice: first.id }));
    expect(await fresh.receive(sameDevice, first)).toMatchObject({ undecryptable: true, prePhone: true });
  }
});

describe('a handshake under a false name', () => {
  test.each(['first', 'second'] as const)('is refused by the %s side, on a new route and a held one', async (side) => {
    const met = await meet('ann', 'bob');
    const [victim, target] = side === 'first' ? [met.second, met.first] : [met.first, met.second];
    const eve = createTestInstall(met.backEnd, 'eve');
    const forged = async () => forgeHandshake(eve, target, { as: victim, idSign: await victim.manager.myIdSignPub() });
    const refused = { peerId: victim.user, undecryptable: true };
    expect(await target.receive(await forged(), victim)).toMatchObject(refused);
    await exchange(victim, target);
    expect(await target.receive(await forged(), victim)).toMatchObject(refused);
    expect(names(target)).toEqual(['decrypt_failed', 'decrypt_failed']);
    await exchange(victim, target);
  });

  test('is refused even when the back end keeps the true keys to itself', async () => {
    const { backEnd, clock, first, second } = await meet('ann', 'bob');
    const tablet = await createListedInstall(backEnd, first.user, { clock, anchor: first });
    const ownTablet = await createListedInstall(backEnd, second.user, { clock, anchor: second });
    await exchange(first, second);
    await exchange(tablet, second);
    await second.restart();
    const eve = createTestInstall(backEnd, 'eve');
    for (const victim of [first, tablet, second, ownTablet]) {
      const forged = await forgeHandshake(eve, second, { as: victim, idSign: await victim.manager.myIdSignPub() });
      clock.time += 60000;
      backEnd.failing.set('listDeviceBundles', 2);
      expect(await second.receive(forged, victim)).toMatchObject({ undecryptable: true });
    }
    await exchange(tablet, second);
  });

  test('is refused for a peer whose trusted key an earlier version stored alone', async () => {
    const { backEnd, first, second } = await meet('ann', 'bob');
    await exchange(first, second);
    delete (second.manager.pins.get(first.user) as TrustPin).dh;
    await second.manager.ensurePeersHeld([first.user]);
    const forged = await forgeHandshake(createTestInstall(backEnd, 'eve'), second, {
      as: first,
      idSign: await first.manager.myIdSignPub(),
    });
    backEnd.failing.set('listDeviceBundles', 2);
    expect(await second.receive(forged, first)).toMatchObject({ undecryptable: true });
  });

  test('is refused in place of a session with a whole account whose first device knows nothing of it', async () => {
    const backEnd = createTestBackEnd();
    const [ann, bob, other] = ['ann', 'bob', 'ann'].map((name) => createTestInstall(backEnd, name)) as [
      TestInstall,
      TestInstall,
      TestInstall,
    ];
    for (const { manager } of [ann, bob]) await manager.publish();
    await exchange(ann, bob);
    for (const { manager } of [ann, other]) await manager.registerThisDevice();
    const bundle = unpackBundle(bob.manager.engine.packBundle());
    const { session, header } = other.manager.engine.initiate('ann', 'bob', bundle);
    const forged = JSON.stringify(encrypt(session, 'ann', 'send me your address', header));
    expect(await bob.receive({ ciphertext: forged }, ann)).toMatchObject({ undecryptable: true });
    expect(bob.heard.diagnostics).toContainEqual([
      'decrypt_failed',
      expect.objectContaining({ err: 'legacy-route device not trusted under the account anchor' }),
    ]);
  });

  test('is told to the user when it comes from a device that the peer does not vouch for', async () => {
    const { backEnd, clock, first, second } = await meet('ann', 'bob');
    await exchange(first, second);
    const foreign = createTestInstall(backEnd, first.user, { clock });
    await foreign.manager.registerThisDevice();
    const findings = {};
    expect(await second.receive(await write(foreign, second, 'hello'), first, findings)).toMatchObject({
      text: 'hello',
    });
    expect(await second.receive(await write(foreign, second, 'again'), first, findings)).toMatchObject({
      text: 'again',
    });
    expect(second.heard.changed).toEqual([[first.user, findings]]);
    expect(names(second)).toEqual(['peer_unlisted_device']);
  });
});

test('a handshake whose keys are no keys is not answered, and nothing of it is kept', async () => {
  const { first, second } = await meet('ann', 'bob');
  const frame = await write(first, second, 'hello');
  const endless = change(frame, (message) => {
    message.x3dh = { ...headerOf(frame), idSign: 'ab'.repeat(450000) };
  });
  expect(await second.receive(endless, first)).toMatchObject({ undecryptable: true });
  expect(JSON.stringify([second.manager.sessions.all(), second.manager.pins.get(first.user)])).not.toContain(
    'abababab',
  );
});

test('a peer who claims ever new devices does not fill the memory', async () => {
  const { first, second } = await meet('ann', 'bob');
  const { user } = first;
  for (let device = 0; device < 60; device += 1) {
    const frame = await forgeHandshake(first, second, { as: { user, id: `${user}.${device}` } });
    expect(await second.receive(frame, first)).toMatchObject({ text: expect.any(String) });
  }
  const endless = await forgeHandshake(first, second, { as: { user, id: `${user}.${'0'.repeat(100000)}` } });
  await second.receive(endless, first);
  expect(second.manager.sessions.all().length).toBeLessThanOrEqual(51);
  expect(JSON.stringify(second.manager.sessions.all()).length).toBeLessThan(100000);
});

test('in the name of the own account only its own devices are heard', async () => {
  const backEnd = createTestBackEnd();
  const clock = createTestClock();
  const phone = await createListedInstall(backEnd, 'ann', { clock });
  const tablet = await createListedInstall(backEnd, 'ann', { clock, anchor: phone });
  const laptop = await createListedInstall(backEnd, 'ann', { clock, anchor: phone });
  // The back end may list whatever it likes.
  const other = createTestInstall(backEnd, 'ann', { clock });
  await other.manager.ensureInit();
  const stranger = await createListedInstall(backEnd, 'ann', { clock, anchor: other });
  await other.manager.registerThisDevice();
  const listed = backEnd.registry('ann').get(phone.id);
  if (listed) listed.cert = other.manager.engine.signDeviceCert(await phone.manager.myIdSignPub());

  for (const target of [phone, tablet]) {
    for (const sender of [phone, tablet, laptop].filter((own) => own !== target)) {
      expect(await target.receive(await forgeHandshake(sender, target, { as: sender }), sender)).toMatchObject({
        text: expect.any(String),
      });
    }
    for (const sender of [stranger, other]) {
      expect(await target.receive(await forgeHandshake(sender, target, { as: sender }), sender)).toMatchObject({
        undecryptable: true,
      });
    }
  }
});

test('a peer hears of a new session even if one of its own messages was still on its way', async () => {
  const { first, second } = await meet('ann', 'bob');
  for (const [one, other] of [
    [first, second],
    [second, first],
  ] as const) {
    await exchange(one, other);
    const late = await write(other, one, 'late');
    await one.manager.renewSessions(other.user);
    other.heard.reestablished.length = 0;
    expect(await one.receive(late, other)).toEqual({ peerId: other.user, text: 'late' });
    expect(await other.receive(await write(one, other, 'news?'), one)).toEqual({ peerId: one.user, text: 'news?' });
    expect(other.heard.reestablished).toEqual([one.user]);
    await exchange(other, one);
  }
});
