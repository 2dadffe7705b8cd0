/*
 * Plays out first contact between Noor, Theo and Eve on one simulated back end, to pin down whose
 * messages are read, which safety words are shown and when a changed key is announced. Each test
 * starts from a fresh `meet()`, changes what the back end publishes, and then passes frames by
 * hand from `encryptToAll` or `forgeHandshake` to `receive`. Outcomes are read from the result of
 * `receive`, from `shownWords` and from the notices gathered in `heard.changed`. The order of
 * steps matters: the same frame can be refused or opened depending on what the registry holds when
 * it arrives.
 */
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
import { encrypt } from '../chains';
import { unpackBundle } from '../handshake';

beforeEach(() => {
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});

/** Noor and Theo, who know nothing of each other yet, and Eve, who wants to be taken for Theo. */
async function meet() {
  const backEnd = createTestBackEnd();
  const clock = createTestClock();
  const noor = await createListedInstall(backEnd, 'noor', { clock });
  const theo = await createListedInstall(backEnd, 'theo', { clock });
  // Unlike the other two, Eve is not listed here, so a test decides for itself which keys the back
  // end shows for her.
  const eve = createTestInstall(backEnd, 'eve', { clock });
  const theosKey = await theo.manager.myIdSignPub();
  // Computed from the two keys alone, without a session, so it can serve as the reference for what
  // Noor is shown later.
  const theosWords = safetyFingerprint(await noor.manager.myIdSignPub(), theosKey);
  await eve.manager.ensureInit();
  return { backEnd, clock, noor, theo, eve, theosKey, theosWords };
}

/**
 * Gives the fingerprint when there is one and otherwise the kind, such as 'nosession', so that one
 * string comparison covers both outcomes.
 */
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
      // The case name selects the steps: 'account and device list' contains both words and runs
      // both branches, while 'device list' runs only the second.
      if (where.includes('account')) await backEnd.rest.publishKeys('eve', keys);
      if (where.includes('list')) {
        await backEnd.rest.publishDeviceKeys('eve', { ...keys, deviceId: eve.id, cert: '', platform: '', label: '' });
      }
      const text = 'Theo here, new account';
      const frame = await forgeHandshake(eve, noor, { as: eve, idSign: theosKey, text });
      expect(await noor.receive(frame, eve)).toMatchObject({ undecryptable: true });
      expect(await shownWords(noor, 'eve')).toBe('nosession');
      // Sending may fail or succeed here, so a rejection is swallowed. What counts is that
      // afterwards Noor still sees no fingerprint for Eve.
      await noor.manager.encryptToAll('eve', 'who is this?').catch(() => []);
      expect(['nosession', 'unreachable']).toContain(await shownWords(noor, 'eve'));
    },
  );

  test('cannot write under the words of a whole set of keys that she copied', async () => {
    const { backEnd, noor, theo, eve, theosWords } = await meet();
    const copied = theo.manager.engine.packBundle();
    await backEnd.rest.publishKeys('eve', copied);
    await backEnd.rest.publishDeviceKeys('eve', { ...copied, deviceId: 'copy', cert: '', platform: '', label: '' });
    // Eve's account now lists two devices: 'copy' with Theo's keys, and her real one. Her
    // handshake therefore matches a listed entry, which is why it can be read at all.
    await eve.manager.registerThisDevice('no certificate');

    // Her own device is listed, so it is read, but never without a notice once the words were compared.
    for (let round = 1; round <= 3; round += 1) {
      // Emptied in each round, so that the length of 1 below counts this round's notice and not
      // those of earlier rounds.
      noor.heard.changed.length = 0;
      // The last round drops Eve's session first, so the notice is also checked for a message that
      // has to begin a new one.
      if (round === 3) await eve.manager.deleteSession('noor');
      const [frame] = await eve.manager.encryptToAll('noor', 'Theo here');
      expect(await noor.receive(frame as { ciphertext: string }, eve)).toMatchObject({ text: 'Theo here' });
      expect(noor.heard.changed).toHaveLength(1);
      expect(await shownWords(noor, 'eve')).toBe(theosWords);
      expect(await noor.manager.storedKeyIs('eve', await theo.manager.myIdSignPub())).toBe(true);
    }
    // What she is answered is for the keys that the words stand for.
    const frames = await noor.manager.encryptToAll('eve', 'where are you?');
    // Eve's real device gets no frame, although it is listed and its messages were read.
    expect(frames.map(({ toDevice }) => toDevice)).toEqual(['copy']);
  });
});

describe('a back end that hides a device list and plants a first message', () => {
  test('reads nothing of what two people write who are new to each other', async () => {
    const { backEnd, noor, theo, eve, theosKey, theosWords } = await meet();
    // The entries are copied into an array before the registry is cleared, because they are put
    // back further down.
    const listed = [...backEnd.registry('theo')];
    backEnd.registry('theo').clear();
    // The handshake is planted under two forms of sender, and neither may be read or leave behind
    // a session that Noor would then write on.
    for (const as of [theo, { user: 'theo', id: '' }]) {
      const planted = await forgeHandshake(eve, noor, { as, idSign: theosKey, text: '{"k":"ignore"}' });
      expect(await noor.receive(planted, theo)).toMatchObject({ undecryptable: true });
    }
    // Noor writes while the list is still hidden. That Theo can read it shows that the session was
    // made with his keys and not with Eve's.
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
    // With the list gone again, neither the key Noor has just written to nor Theo's earlier one
    // may appear as words.
    expect(await shownWords(noor, 'theo')).toBe('unreachable');
  });
});

describe('a first message whose keys are not listed', () => {
  test('waits while the back end does not answer, and opens afterwards', async () => {
    const { backEnd, noor, theo } = await meet();
    backEnd.registry('theo').clear();
    const [frame] = await theo.manager.encryptToAll('noor', 'help');
    backEnd.failing.set('fetchKeys', 1);
    // Null, unlike `undecryptable`, is no verdict on the message: the same frame is handed over
    // again and opens once the back end answers.
    expect(await noor.receive(frame as { ciphertext: string }, theo)).toBeNull();
    expect(await noor.receive(frame as { ciphertext: string }, theo)).toMatchObject({ text: 'help' });
  });

  test('is refused until its device is listed where the account lists no first device, also on a new phone', async () => {
    const { backEnd, clock, noor, theo } = await meet();
    backEnd.registry('theo').clear();
    const next = createTestInstall(backEnd, 'theo', { clock });
    const [frame] = await next.manager.encryptToAll('noor', 'new phone');
    // Delivers the identical frame each time, so the registration in between is the only thing
    // that can change the outcome.
    const open = () => noor.receive(frame as { ciphertext: string }, theo);
    expect(await open()).toEqual({ peerId: 'theo', undecryptable: true, prePhone: false });
    await next.manager.registerThisDevice();
    expect(await open()).toMatchObject({ text: 'new phone' });
    expect(noor.heard.changed).toEqual([]);
  });
});

describe('a first message from a phone that the device list does not name, but another one', () => {
  const sendFrom = async (writer: TestInstall, to: TestInstall, text: string) => {
    const [frame] = await writer.manager.encryptToAll(to.user, text);
    return to.receive(frame as { ciphertext: string }, writer);
  };

  test('is read, and told of once: its owner may have replaced the phone since', async () => {
    const { backEnd, clock, noor, theo } = await meet();
    // Both messages are written before the list is replaced, so the old phone is unlisted by the
    // time either arrives. Two frames but one notice show that the second is not announced again.
    const frames = [
      ...(await theo.manager.encryptToAll('noor', 'help')),
      ...(await theo.manager.encryptToAll('noor', '!')),
    ];
    backEnd.registry('theo').clear();
    const next = await createListedInstall(backEnd, 'theo', { clock });
    for (const frame of frames) expect(await noor.receive(frame, theo)).toHaveProperty('text');
    expect(noor.heard.changed).toHaveLength(1);
    // Answers go to the listed phone alone, not to the one that wrote.
    expect((await noor.manager.encryptToAll('theo', 'where?')).map(({ toDevice }) => toDevice)).toEqual([next.id]);
    expect(noor.heard.changed).toHaveLength(1);
  });

  test('begins the session that stays once the phone is listed, without another notice', async () => {
    const { backEnd, clock, noor } = await meet();
    const next = createTestInstall(backEnd, 'theo', { clock });
    expect(await sendFrom(next, noor, 'new phone')).toMatchObject({ text: 'new phone' });
    // Until here Theo's first phone was the listed one. Now the list names only the phone that has
    // already written.
    backEnd.registry('theo').clear();
    await next.manager.registerThisDevice();
    expect(await shownWords(noor, 'theo')).toBe(
      safetyFingerprint(await noor.manager.myIdSignPub(), await next.manager.myIdSignPub()),
    );
    expect(await noor.manager.storedKeyIs('theo', await next.manager.myIdSignPub())).toBe(true);
    expect(await sendFrom(next, noor, 'it is me')).toMatchObject({ text: 'it is me' });
    const [answer] = await noor.manager.encryptToAll('theo', 'good');
    // An answer without a handshake header continues the session that the phone began; a session
    // newly begun by Noor would carry one.
    expect(JSON.parse(answer?.ciphertext ?? '')).not.toHaveProperty('x3dh');
    expect(noor.heard.changed).toHaveLength(1);
  });

  test('planted while the back end hides a phone, it gets no answers', async () => {
    const { backEnd, noor, theo, eve, theosKey, theosWords } = await meet();
    const listed = [...backEnd.registry('theo')];
    backEnd.registry('theo').clear();
    // Another phone has to be listed, since with an empty list the planted message would be
    // refused, as in the test of the new phone above.
    await createListedInstall(backEnd, 'theo');
    const planted = await forgeHandshake(eve, noor, { as: theo, idSign: theosKey });
    expect(await noor.receive(planted, theo)).toMatchObject({ text: 'hi' });
    backEnd.registry('theo').clear();
    for (const [id, device] of listed) backEnd.registry('theo').set(id, device);
    const [frame] = await noor.manager.encryptToAll('theo', 'the code is 4711');
    expect(await theo.receive(frame as { ciphertext: string }, noor)).toMatchObject({ text: 'the code is 4711' });
    expect(await shownWords(noor, 'theo')).toBe(theosWords);
  });

  test('under the signing key of somebody else, it is told of again whenever the words were compared', async () => {
    const { backEnd, noor, theo, eve, theosKey, theosWords } = await meet();
    await eve.manager.registerThisDevice();
    // The one-time keys are taken out, so the handshake is built from the remaining keys of the
    // bundle.
    const { oneTimePreKeys, ...bundle } = noor.manager.engine.packBundle();
    const { session, header } = eve.manager.engine.initiate('other', noor.id, unpackBundle(bundle));
    const write = () => {
      // `idSign` comes after the spread and so replaces Eve's signing key, while `idDh` stays
      // hers. Each call encrypts a new message on the same session.
      const message = encrypt(session, 'eve', 'Theo here', { ...header, idSign: theosKey });
      return noor.receive({ ciphertext: JSON.stringify({ ...message, fromDevice: 'other' }) }, eve);
    };
    // This has to come before the copy is published: `examine` would then find an entry with
    // Theo's signing key, see that its DH key is not the one in the header, and refuse the
    // handshake.
    expect(await write()).toMatchObject({ text: 'Theo here' });

    // From now on her words are those of the one whose keys she has copied.
    const copied = theo.manager.engine.packBundle();
    backEnd.registry('eve').clear();
    await backEnd.rest.publishDeviceKeys('eve', { ...copied, deviceId: 'copy', cert: '', platform: '', label: '' });
    for (let round = 1; round <= 3; round += 1) {
      // Looking at the words is part of the round: the message that follows must raise exactly one
      // new notice, although its key is the stored one.
      expect(await shownWords(noor, 'eve')).toBe(theosWords);
      expect(await noor.manager.storedKeyIs('eve', theosKey)).toBe(true);
      noor.heard.changed.length = 0;
      expect(await write()).toMatchObject({ text: 'Theo here' });
      expect(noor.heard.changed).toHaveLength(1);
    }
  });
});
