import type { PublishedBundle } from '../../rest';
import {
  createListedInstall,
  createTestBackEnd,
  createTestClock,
  createTestInstall,
  forgeHandshake,
  type TestInstall,
} from '../../testing';
import { safetyFingerprint } from '../certificates';

beforeEach(() => {
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});

/** Noor and Theo, who know nothing of each other yet, and Eve, who wants to be taken for Theo. */
async function meet() {
  const backEnd = createTestBackEnd();
  const clock = createTestClock();
  const noor = await createListedInstall(backEnd, 'noor', { clock });
  const theo = await createListedInstall(backEnd, 'theo', { clock });
  const eve = createTestInstall(backEnd, 'eve', { clock });
  const theosKey = await theo.manager.myIdSignPub();
  const theosWords = safetyFingerprint(await noor.manager.myIdSignPub(), theosKey);
  await eve.manager.ensureInit();
  return { backEnd, clock, noor, theo, eve, theosKey, theosWords };
}

const shownWords = async (viewer: TestInstall, peer: string) => {
  const number = await viewer.manager.safetyNumber(peer);
  return number.kind === 'ok' ? number.fp : number.kind;
};

/** Eve's own keys under the signing key of somebody else. */
const underKey = (bundle: PublishedBundle, idSign: string): PublishedBundle => ({
  ...bundle,
  identityKey: JSON.stringify({ idSign, idDh: JSON.parse(bundle.identityKey).idDh }),
});

describe('somebody who publishes the signing key of another person as her own', () => {
  test.each(['account', 'device list', 'account and device list'])(
    'is not read, and has no words (%s)',
    async (where) => {
      const { backEnd, noor, eve, theosKey } = await meet();
      const keys = underKey(eve.manager.engine.packBundle(), theosKey);
      if (where.includes('account')) await backEnd.rest.publishKeys('eve', keys);
      if (where.includes('list')) {
        await backEnd.rest.publishDeviceKeys('eve', { ...keys, deviceId: eve.id, cert: '', platform: '', label: '' });
      }
      const text = 'Theo here, new account';
      const frame = await forgeHandshake(eve, noor, { as: eve, idSign: theosKey, text });
      expect(await noor.receive(frame, eve)).toMatchObject({ undecryptable: true });
      expect(await shownWords(noor, 'eve')).toBe('nosession');
      await noor.manager.encryptToAll('eve', 'who is this?').catch(() => []);
      expect(['nosession', 'unreachable']).toContain(await shownWords(noor, 'eve'));
    },
  );

  test('cannot write under the words of a whole set of keys that she copied', async () => {
    const { backEnd, noor, theo, eve, theosWords } = await meet();
    const copied = theo.manager.engine.packBundle();
    await backEnd.rest.publishKeys('eve', copied);
    await backEnd.rest.publishDeviceKeys('eve', { ...copied, deviceId: 'copy', cert: '', platform: '', label: '' });
    await eve.manager.registerThisDevice('no certificate');

    // Her own device is listed, so it is read, but never without a notice once the words were compared.
    for (let round = 1; round <= 3; round += 1) {
      noor.heard.changed.length = 0;
      const [frame] = await eve.manager.encryptToAll('noor', 'Theo here');
      expect(await noor.receive(frame as { ciphertext: string }, eve)).toMatchObject({ text: 'Theo here' });
      expect(noor.heard.changed).toHaveLength(1);
      expect(await shownWords(noor, 'eve')).toBe(theosWords);
      expect(await noor.manager.storedKeyIs('eve', await theo.manager.myIdSignPub())).toBe(true);
    }
    // What she is answered is for the keys that the words stand for.
    const frames = await noor.manager.encryptToAll('eve', 'where are you?');
    expect(frames.map(({ toDevice }) => toDevice)).toEqual(['copy']);
  });
});

describe('a back end that hides a device list and plants a first message', () => {
  test('reads nothing of what two people write who are new to each other', async () => {
    const { backEnd, noor, theo, eve, theosKey, theosWords } = await meet();
    const listed = [...backEnd.registry('theo')];
    backEnd.registry('theo').clear();
    for (const as of [theo, { user: 'theo', id: '' }]) {
      const planted = await forgeHandshake(eve, noor, { as, idSign: theosKey, text: '{"k":"ignore"}' });
      expect(await noor.receive(planted, theo)).toMatchObject({ undecryptable: true });
    }
    const [frame] = await noor.manager.encryptToAll('theo', 'the code is 4711');
    expect(await theo.receive(frame as { ciphertext: string }, noor)).toMatchObject({ text: 'the code is 4711' });
    for (const [id, device] of listed) backEnd.registry('theo').set(id, device);
    expect(await shownWords(noor, 'theo')).toBe(theosWords);
  });

  test('cannot show the words of one key while another one is in use', async () => {
    const { backEnd, noor } = await meet();
    backEnd.registry('theo').clear();
    const planted = createTestInstall(backEnd, 'theo');
    await planted.manager.registerThisDevice();
    await noor.manager.encryptToAll('theo', 'hello');
    backEnd.registry('theo').clear();
    expect(await shownWords(noor, 'theo')).toBe('unreachable');
  });
});

describe('a first message whose keys are not listed', () => {
  test('waits while the back end does not answer, and opens afterwards', async () => {
    const { backEnd, noor, theo } = await meet();
    backEnd.registry('theo').clear();
    const [frame] = await theo.manager.encryptToAll('noor', 'help');
    backEnd.failing.set('fetchKeys', 1);
    expect(await noor.receive(frame as { ciphertext: string }, theo)).toBeNull();
    expect(await noor.receive(frame as { ciphertext: string }, theo)).toMatchObject({ text: 'help' });
  });

  test('is refused until its device is listed, also on a new phone', async () => {
    const { backEnd, clock, noor, theo } = await meet();
    const tablet = createTestInstall(backEnd, 'theo', { clock });
    const [frame] = await tablet.manager.encryptToAll('noor', 'from my tablet');
    const open = () => noor.receive(frame as { ciphertext: string }, theo);
    expect(await open()).toEqual({ peerId: 'theo', undecryptable: true, prePhone: false });
    const key = await tablet.manager.myIdSignPub();
    await tablet.manager.registerThisDevice(theo.manager.engine.signDeviceCert(key));
    expect(await open()).toMatchObject({ text: 'from my tablet' });
    expect(noor.heard.changed).toEqual([]);
  });
});
