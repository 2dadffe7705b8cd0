import { bytesToHex, hexToBytes } from '#/platform/crypto';
import { createTestPhone } from '../testing';
import { signDeviceCert, verifyDeviceCert } from './certificates';
import { decrypt, encrypt, step } from './chains';
import { type ChainSession, chainsFromSecret, isMissingOpkError, unpackBundle } from './handshake';
import { createIdentityEngine } from './identity';

const root = Uint8Array.from({ length: 32 }, (_, index) => index);

/** The two ends of one session. */
function pair(): [ChainSession, ChainSession] {
  const end = (own: string, peer: string) => ({
    peerIdSignPub: peer,
    ...{ sendN: 0, recvN: 0, skipped: {} },
    ...chainsFromSecret(root, own, peer),
  });
  return [end('ann', 'bob'), end('bob', 'ann')];
}

async function person(name: string) {
  const engine = createIdentityEngine(name, createTestPhone().records);
  await engine.load();
  return engine;
}

/** A published bundle as the back end hands it out: with one of its one-time keys, or without. */
function fetched(engine: Awaited<ReturnType<typeof person>>, opkAt?: number) {
  const { oneTimePreKeys, ...bundle } = engine.packBundle();
  return unpackBundle({ ...bundle, oneTimePreKey: opkAt === undefined ? undefined : oneTimePreKeys[opkAt] });
}

describe('chains', () => {
  test('keys come out as every other client works them out', () => {
    const first = '86d39ad8c4e39d39ec33ff452d02e367291f5ea43aefb9f23fa3c8b5da117b72';
    const second = '6e209217c67236a03438556f4a0cfbeaccfb4115729cbe282149034729ec570a';
    expect(chainsFromSecret(root, 'u1.aa', 'u1.ab')).toEqual({ sendCk: first, recvCk: second });
    expect(chainsFromSecret(root, 'u1.ab', 'u1.aa')).toEqual({ sendCk: second, recvCk: first });
    const { mk, next } = step(bytesToHex(root));
    expect(bytesToHex(mk)).toBe('0a089b6c0ff3a7ae3b92c39d4abdbf3b7691e39c229bfa843faf88601d2cb782');
    expect(next).toBe('968f7d03fffb5edcee60936f486e81cf479ca48c3b571bd3d70ca899bef5a2a2');
  });

  test('a message has the fields that others read, in their order', () => {
    const [ann] = pair();
    const header = { idSign: 's', idDh: 'd', ek: 'e', opkId: null };
    expect(Object.keys(encrypt(ann, 'ann', 'hi', header, 'g'))).toEqual(['v', 'from', 'n', 'nonce', 'ct', 'c', 'x3dh']);
    expect(encrypt(ann, 'ann', 'hi')).toEqual({
      v: 1,
      from: 'ann',
      n: 1,
      nonce: expect.stringMatching(/^[0-9a-f]{48}$/),
      ct: expect.stringMatching(/^[0-9a-f]{36}$/),
    });
  });

  test('messages open in any order, once each, under either cipher', () => {
    const [ann, bob] = pair();
    const sent = ['zero', 'one ⏰', 'two'].map((text, n) => encrypt(ann, 'ann', text, undefined, n === 1 ? 'g' : 'x'));
    const [zero, one, two] = sent as [(typeof sent)[0], (typeof sent)[0], (typeof sent)[0]];
    expect([two, zero, one].map((message) => decrypt(bob, message))).toEqual(['two', 'zero', 'one ⏰']);
    expect(bob.skipped).toEqual({});
    for (const again of sent) expect(() => decrypt(bob, again)).toThrow('[e2e] message key already used or too old');
  });

  test('a forged message changes nothing, however far ahead it claims to be', () => {
    const [ann, bob] = pair();
    const message = encrypt(ann, 'ann', 'hello');
    const before = structuredClone(bob);
    const forged = [
      { ...message, ct: `${message.ct.slice(0, -1)}${message.ct.endsWith('0') ? '1' : '0'}` },
      { ...message, n: 300 },
      { ...message, n: -1 },
      { ...message, n: 0.5 },
      { ...message, n: '__proto__' as unknown as number },
      { ...message, nonce: 'zz' },
    ];
    for (const one of forged) expect(() => decrypt(bob, one)).toThrow();
    expect(bob).toEqual(before);
    expect(decrypt(bob, message)).toBe('hello');
  });

  test('up to 400 messages may be missing, no more, and their keys do not pile up for ever', () => {
    const [ann, bob] = pair();
    const sent = Array.from({ length: 402 }, (_, n) => encrypt(ann, 'ann', `text ${n}`));
    expect(() => decrypt(bob, sent[401] as (typeof sent)[0])).toThrow('[e2e] too many skipped messages');
    expect(bob.recvN).toBe(0);
    expect(decrypt(bob, sent[400] as (typeof sent)[0])).toBe('text 400');
    expect(Object.keys(bob.skipped)).toHaveLength(400);
    expect(decrypt(bob, sent[401] as (typeof sent)[0])).toBe('text 401');

    for (let round = 0; round < 6; round += 1) {
      for (let lost = 0; lost < 400; lost += 1) encrypt(ann, 'ann', 'lost');
      decrypt(bob, encrypt(ann, 'ann', 'here'));
    }
    expect(Object.keys(bob.skipped)).toHaveLength(2000);
    expect(bob.skipped[0]).toBeUndefined();
  });
});

describe('handshake', () => {
  test.each([
    ['with a one-time key', 3, 3],
    ['without one', undefined, null],
  ])('both sides reach the same chains %s', async (_, opkAt, opkId) => {
    const [ann, bob] = [await person('ann'), await person('bob')];
    const { session, header } = ann.initiate('ann', 'bob', fetched(bob, opkAt));
    expect(header).toEqual({ idSign: ann.idSignPub(), idDh: expect.any(String), ek: expect.any(String), opkId });
    const answered = bob.respond('bob', 'ann', header);
    expect(answered.peerIdSignPub).toBe(ann.idSignPub());
    expect(decrypt(answered, encrypt(session, 'ann', 'to bob', header))).toBe('to bob');
    expect(decrypt(session, encrypt(answered, 'bob', 'to ann'))).toBe('to ann');
  });

  test('the answering side reaches the secret that the published steps give', async () => {
    const key = (byte: number, pub: string) => ({ priv: bytesToHex(new Uint8Array(32).fill(byte)), pub });
    const { records } = createTestPhone();
    await records.saveSecure('crypto.identity.bob', {
      idSign: key(9, '0'.repeat(64)),
      idDh: key(1, 'a4e09292b651c278b9772c569f5fa9bb13d906b46ab68c9df9dc2b4409f8a209'),
      spk: key(2, 'ce8d3ad1ccb633ec7b70c17814a5c76ecd029685050d344745ba05870e587d59'),
      spkSig: '',
      opks: [{ id: 7, ...key(3, '5dfedd3b6bd47f6fa28ee15d969d5bb0ea53774d488bdaf9df1c6e0124b3ef22') }],
      nextOpkId: 8,
    });
    const bob = createIdentityEngine('bob', records);
    await bob.load();
    const header = {
      idSign: 'f'.repeat(64),
      idDh: 'ac01b2209e86354fb853237b5de0f4fab13c7fcbf433a61c019369617fecf10b',
      ek: '50a61409b1ddd0325e9b16b700e719e9772c07000b1bd7786e907c653d20495d',
    };
    expect(bob.respond('bob', 'ann', { ...header, opkId: 7 })).toEqual({
      peerIdSignPub: header.idSign,
      sendCk: '020be8a63b40df59bdd3a5b051d608a47fa9f5abaa67cf3f6474e26763a87100',
      sendN: 0,
      recvCk: 'b80a54889ecc1ed97eff860c3569eeed2cacff07c690a677560c74030e928ef0',
      recvN: 0,
      skipped: {},
      ek: header.ek,
    });
    expect(bob.respond('bob', 'ann', { ...header, opkId: null }).recvCk).toBe(
      '697007f6d47634f7047283bf8e4cb5b894845c5168e9b3c139ffb73e3f5432f5',
    );
  });

  test('a header naming a one-time key that is gone is refused, and told apart', async () => {
    const [ann, bob] = [await person('ann'), await person('bob')];
    const { header } = ann.initiate('ann', 'bob', fetched(bob, 3));
    await bob.consumeOpk(3);
    const refusal = (() => {
      try {
        return bob.respond('bob', 'ann', header);
      } catch (error) {
        return error;
      }
    })();
    expect(isMissingOpkError(refusal)).toBe(true);
    expect(isMissingOpkError(new Error('another'))).toBe(false);
  });

  test('a bundle is refused unless its signing key vouches for both other keys', async () => {
    const [ann, bob] = [await person('ann'), await person('bob')];
    const good = bob.packBundle();
    const mixed = { ...good, signedPreKey: ann.packBundle().signedPreKey };
    const swapped = {
      ...good,
      identityKey: JSON.stringify({
        ...JSON.parse(good.identityKey),
        idDh: JSON.parse(ann.packBundle().identityKey).idDh,
      }),
    };
    for (const bad of [mixed, swapped]) expect(() => unpackBundle(bad)).toThrow('[e2e] peer signed-prekey signature');
    expect(() => unpackBundle({ ...good, identityKey: '{}' })).toThrow();
  });

  test('a handshake with a key of small order is refused', async () => {
    const bob = await person('bob');
    const { header } = bob.initiate('bob', 'ann', fetched(await person('ann')));
    expect(() => bob.respond('bob', 'ann', { ...header, ek: '0'.repeat(64) })).toThrow();
  });
});

test('a device certificate holds for exactly the two keys it names', async () => {
  const [anchor, device] = [await person('anchor'), await person('device')];
  const cert = anchor.signDeviceCert(device.idSignPub());
  expect(hexToBytes(cert)).toHaveLength(64);
  expect(verifyDeviceCert(anchor.idSignPub(), device.idSignPub(), cert)).toBe(true);
  expect(verifyDeviceCert(device.idSignPub(), anchor.idSignPub(), cert)).toBe(false);
  expect(verifyDeviceCert(anchor.idSignPub(), device.idSignPub(), 'not hex')).toBe(false);
  expect(signDeviceCert('01'.repeat(32), anchor.idSignPub(), device.idSignPub())).not.toBe(cert);
});
