import {
  createListedInstall,
  createTestBackEnd,
  createTestClock,
  createTestInstall,
  type TestInstall,
} from '../../testing';
import type { OutboundFrame } from './encryptor';

beforeEach(() => {
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});

/** Ann with one device, Bob with three. */
async function meet() {
  const backEnd = createTestBackEnd();
  const clock = createTestClock();
  const ann = await createListedInstall(backEnd, 'ann', { clock });
  const bob = await createListedInstall(backEnd, 'bob', { clock });
  const tablet = await createListedInstall(backEnd, 'bob', { clock, anchor: bob });
  const laptop = await createListedInstall(backEnd, 'bob', { clock, anchor: bob });
  return { backEnd, clock, ann, bob, tablet, laptop };
}

const targets = (frames: OutboundFrame[]) => frames.map(({ to, toDevice }) => `${to} ${toDevice ?? ''}`.trim());
const at = (...installs: TestInstall[]) => installs.map(({ user, id }) => `${user} ${id}`);

test('a message goes to every device that the peer vouches for, and a copy to the own other devices', async () => {
  const { backEnd, clock, ann, bob, tablet, laptop } = await meet();
  const own = await createListedInstall(backEnd, 'ann', { clock, anchor: ann });
  for (const user of ['ann', 'bob']) {
    const stranger = createTestInstall(backEnd, user, { clock });
    await stranger.manager.registerThisDevice('ab'.repeat(64));
  }

  expect(targets(await ann.manager.encryptToAll('bob', 'hello'))).toEqual(at(bob, tablet, laptop));
  expect(targets(await ann.manager.encryptToAll('bob', 'hello', 'copy'))).toEqual(at(bob, tablet, laptop, own));
  expect(targets(await ann.manager.encryptToAll('ann', 'note to myself'))).toEqual(at(own));
  const toOwn = await ann.manager.encryptToMyDevice(own.id, 'history');
  expect(await own.receive({ ciphertext: toOwn }, ann)).toEqual({ peerId: 'ann', text: 'history' });
  await expect(ann.manager.encryptToMyDevice(bob.id, 'history')).rejects.toThrow('not a trusted device');
});

test('a device that gives out other keys than it lists is left out', async () => {
  const { backEnd, ann, bob, tablet, laptop } = await meet();
  const { rest } = backEnd;
  const claim = rest.claimDevicePreKey;
  rest.claimDevicePreKey = async (session, user, device) => {
    const claimed = await claim(session, user, device);
    return device === tablet.id ? { ...claimed, ...laptop.manager.engine.packBundle() } : claimed;
  };
  expect(targets(await ann.manager.encryptToAll('bob', 'hello'))).toEqual(at(bob, laptop));
  expect(ann.heard.diagnostics).toEqual([['claim_identity_mismatch', { scope: 'peer' }]]);
});

test.each([
  ['no answer', 1, 'fetch failed', 3],
  ['no answer for long', 9, 'fetch failed', 'fetch failed'],
  ['a short failure', 1, '/claim -> 503', 3],
  ['a long failure', 2, '/claim -> 503', 2],
  ['a refusal', 1, '/claim -> 404', 2],
])(
  'a claim that gets %s (%i times) leaves a device out only when the back end said so',
  async (_, times, text, sent) => {
    const { backEnd, ann, tablet } = await meet();
    const { rest } = backEnd;
    const claim = rest.claimDevicePreKey;
    let left = times;
    rest.claimDevicePreKey = async (session, user, device) => {
      if (device === tablet.id && left-- > 0) throw new Error(text);
      return claim(session, user, device);
    };
    const encrypted = await ann.manager.encryptToDevices('bob', 'hello').catch((error: Error) => error);
    if (encrypted instanceof Error) expect(encrypted.message).toBe(sent);
    else expect([encrypted.frames.length, encrypted.isComplete]).toEqual([sent, sent === 3]);
  },
);

test('a message of many parts reads each list of devices once', async () => {
  const { backEnd, ann, bob } = await meet();
  await createListedInstall(backEnd, 'carl');
  const photo = {};
  backEnd.calls.length = 0;
  await ann.manager.ensurePeersHeld(['bob', 'carl'], photo);
  for (let part = 0; part < 23; part += 1) {
    ann.clock.time += 1000;
    for (const to of ['bob', 'carl']) await ann.manager.encryptToAll(to, `part ${part}`, 'copy', photo);
  }
  expect(backEnd.calls.filter((call) => call === 'listDeviceBundles')).toHaveLength(3);
  expect(targets(await ann.manager.encryptToAll('bob', 'next', undefined, {}))).toContain(`bob ${bob.id}`);
  expect(backEnd.calls.filter((call) => call === 'listDeviceBundles')).toHaveLength(4);
});

test('a message is not sent under a session that could not be stored', async () => {
  const { ann } = await meet();
  await ann.manager.encryptToAll('bob', 'hello');
  jest.spyOn(ann.phone.records, 'saveSecure').mockRejectedValueOnce(new Error('disk full'));
  await expect(ann.manager.encryptToAll('bob', 'hello')).rejects.toThrow('disk full');
  expect(await ann.manager.encryptToAll('bob', 'hello')).toHaveLength(3);
});

test('messages that are sent together share one handshake for each device', async () => {
  const { backEnd, ann, bob } = await meet();
  const sent = await Promise.all([1, 2, 3].map((text) => ann.manager.encryptToAll('bob', `${text}`)));
  expect(backEnd.calls.filter((call) => call === 'claimDevicePreKey')).toHaveLength(3);
  const read = await Promise.all(sent.map(([frame]) => frame && bob.receive(frame, ann)));
  expect(read.map((result) => result && 'text' in result && result.text)).toEqual(['1', '2', '3']);
});

test('a peer who writes first, while a session with them is being prepared, is answered', async () => {
  const backEnd = createTestBackEnd();
  const [ann, bob] = [await createListedInstall(backEnd, 'ann'), await createListedInstall(backEnd, 'bob')];
  const [early] = await bob.manager.encryptToAll('ann', 'quicker');
  const claim = backEnd.rest.claimDevicePreKey;
  backEnd.rest.claimDevicePreKey = async (...asked) => {
    expect(early && (await ann.receive(early, bob))).toMatchObject({ text: 'quicker' });
    return claim(...asked);
  };
  const [answer] = await ann.manager.encryptToAll('bob', 'hello');
  expect(JSON.parse(answer?.ciphertext ?? '').x3dh).toBeUndefined();
  expect(answer && (await bob.receive(answer, ann))).toMatchObject({ text: 'hello' });
});

test('a device with new keys gets a new session', async () => {
  const { ann, bob } = await meet();
  const [before] = await ann.manager.encryptToAll('bob', 'before');
  expect(before && (await bob.receive(before, ann))).toMatchObject({ text: 'before' });
  await bob.manager.wipe();
  await bob.manager.publish();
  await bob.manager.registerThisDevice();
  const frames = await ann.manager.encryptToAll('bob', 'after');
  const after = frames.find(({ toDevice }) => toDevice === bob.id);
  expect(after && (await bob.receive(after, ann))).toMatchObject({ text: 'after' });
  expect(ann.heard.changed).toEqual([['bob', undefined]]);
});

test('an unanswered handshake is made anew when it is needed, some seconds apart and six times at most', async () => {
  const { backEnd, clock, ann, bob } = await meet();
  const handshakes = new Set<string>();
  for (let round = 0; round < 10; round += 1) {
    const frames = await ann.manager.encryptToAll('bob', `${round}`);
    const frame = frames.find(({ toDevice }) => toDevice === bob.id) as OutboundFrame;
    handshakes.add(JSON.parse(frame.ciphertext).x3dh.ek);
    ann.manager.sessions.requestRemint({ key: `bob\u0000${bob.id}`, own: ann.id, peer: bob.id });
    clock.time += round === 0 ? 4000 : 5000;
    if (round === 9) expect(await bob.receive(frame, ann)).toMatchObject({ text: '9' });
  }
  expect(handshakes.size).toBe(6);
  expect(backEnd.calls.filter((call) => call === 'claimDevicePreKey')).toHaveLength(3 + 5);
});

test('a peer without a device list is written to as a whole', async () => {
  const backEnd = createTestBackEnd();
  const ann = await createListedInstall(backEnd, 'ann');
  const bob = createTestInstall(backEnd, 'bob');
  await bob.manager.publish();
  const [frame] = (await ann.manager.encryptToAll('bob', 'hello')) as [OutboundFrame];
  expect(frame).toEqual({ to: 'bob', ciphertext: expect.not.stringContaining('fromDevice') });
  expect(await bob.receive(frame, ann)).toEqual({ peerId: 'ann', text: 'hello' });
  const answer = await bob.manager.encryptTo('ann', 'hi').catch(String);
  expect(answer).toContain('contact device list empty or unreadable: held');
});

test('only the sessions with the peer are deleted', async () => {
  const backEnd = createTestBackEnd();
  const ann = await createListedInstall(backEnd, 'ann');
  for (const name of ['ab', 'abc']) {
    await createListedInstall(backEnd, name);
    await ann.manager.encryptToAll(name, 'hello');
  }
  await ann.manager.deleteSession('ab');
  await ann.restart();
  expect(ann.manager.sessions.all().map(([key]) => key.split('\u0000')[0])).toEqual(['abc']);
});
