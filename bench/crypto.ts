/*
 * Compares the messenger's encryption with the bare primitives beneath it, so that the ratio shows
 * what its own bookkeeping costs. The constants and bare functions at the top are the yardstick
 * for the chain and for whole messages; handshakes and passwords bring their own. The chain is
 * timed on sessions used directly, whole messages between installs that also store what they know.
 * benchCrypto makes one pair of installs, which the chain and the handshakes share.
 */
import { pbkdf2 } from 'node:crypto';
import { promisify } from 'node:util';
import { decrypt, encrypt } from '#/messenger/core/crypto/chains';
import { initiate, packBundle, respond, unpackBundle } from '#/messenger/core/crypto/handshake';
import { createListedInstall, createTestClock, type TestInstall } from '#/messenger/core/testing/installs';
import { createTestBackEnd } from '#/messenger/core/testing/keyServer';
import * as crypto from '#/platform/crypto';
import { compare, line, longestPiece, time, title } from './measure.ts';

const text = JSON.stringify({ k: 'm', id: 'lq3v8d2k0a1b2c', body: 'I am there at nine. Call me when you have left.' });

// The cryptographic steps of one message, called directly: the yardstick.
const key = crypto.randomBytes(32);
const salt = new Uint8Array(32);
const label = crypto.utf8ToBytes('a label as long as those of the messenger');
const plain = crypto.utf8ToBytes(text);
const nonce = crypto.randomBytes(24);
const sealed = crypto.xchacha20poly1305Seal(key, nonce, plain);
/**
 * Two derivations stand for the key work of one message, on the sending and on the receiving side
 * alike.
 */
const step = () => {
  crypto.hkdfSha256(key, salt, label, 32);
  crypto.hkdfSha256(key, salt, label, 32);
};
const bareEncrypt = () => {
  step();
  crypto.xchacha20poly1305Seal(key, crypto.randomBytes(24), plain);
};
const bareDecrypt = () => {
  step();
  crypto.xchacha20poly1305Open(key, nonce, sealed);
};

async function benchChain(ann: TestInstall, bob: TestInstall) {
  // Bob's bundle lets Ann start a session, and her header lets Bob build the matching end. Each
  // call gives a new pair.
  const begin = () => {
    const peer = unpackBundle(bob.manager.engine.packBundle());
    const { session, header } = ann.manager.engine.initiate('ann', 'bob', peer);
    return { session, answered: bob.manager.engine.respond('bob', 'ann', header) };
  };
  const { session, answered } = begin();
  // As many as the comparison below opens.
  const messages = Array.from({ length: 15 * 400 }, () => encrypt(session, 'ann', text));
  // Moves on with each call, as the messages are opened in the order in which they were sealed,
  // each one once. They are sealed beforehand so that only the opening is timed.
  let next = 0;
  const open = () => decrypt(answered, messages[next++] as (typeof messages)[0]);
  line('opening a message', await compare(open, bareDecrypt, 400), 1.5);
  const write = () => encrypt(session, 'ann', text);
  line('encrypting a message', await compare(write, bareEncrypt, 400), 1.5);

  // The list of messages and the comparison above have each sealed 6,000 in this session already;
  // the loop seals the rest without timing them.
  while (session.sendN < 20000) write();
  const fresh = begin();
  const grown = await compare(write, () => encrypt(fresh.session, 'ann', text), 400);
  line('  the same after 20,000 messages, beside the first', grown, 1.5);

  // Seals 400 messages that Bob never gets and hands back the opening of the next one, so that he
  // has to catch up over the whole gap in one call.
  const afterGap = () => {
    const gap = begin();
    for (let lost = 0; lost < 400; lost += 1) encrypt(gap.session, 'ann', text);
    const late = encrypt(gap.session, 'ann', text);
    return () => decrypt(gap.answered, late);
  };
  // One gap for each of the seven runs of longestPiece, because a session that has opened its late
  // message has no such gap left.
  const gaps = Array.from({ length: 7 }, afterGap);
  time('opening a message after 400 lost ones', await longestPiece(() => gaps.pop()?.()), 50);
}

/** Two people who have written to each other before, each with so many devices. */
async function meet(devices: number) {
  const backEnd = createTestBackEnd();
  const clock = createTestClock();
  const people: TestInstall[][] = [];
  for (const user of ['ann', 'bob']) {
    // The first install of each person is the anchor with which the others are listed.
    const anchor = await createListedInstall(backEnd, user, { clock });
    const installs = [anchor];
    while (installs.length < devices) installs.push(await createListedInstall(backEnd, user, { clock, anchor }));
    people.push(installs);
  }
  const all = people.flat();
  const send = async (from: TestInstall, to: string) => {
    const frames = await from.manager.encryptToAll(to, text, text);
    // Each frame goes to the install with its device id. A frame without an install gives
    // undefined and ends in the error below.
    const read = frames.map((frame) => all.find(({ id }) => id === frame.toDevice)?.receive(frame, from));
    for (const result of await Promise.all(read))
      if (!result || !('text' in result)) throw new Error('A text was lost');
    return frames.length;
  };
  const [ann, bob] = people as [[TestInstall], TestInstall[]];
  await send(ann[0], 'bob');
  // Each device of Bob answers once, so that messages have gone both ways before anything is
  // timed.
  for (const device of bob) await send(device, 'ann');
  return { backEnd, all, ann: ann[0], frames: await send(ann[0], 'bob'), write: () => send(ann[0], 'bob') };
}

/** Each text must store its own session only. */
async function benchManySessions() {
  const [few, many] = [await meet(1), await meet(1)];
  for (let peer = 0; peer < 400; peer += 1) {
    await createListedInstall(many.backEnd, `peer-${peer}`);
    await many.ann.manager.encryptToAll(`peer-${peer}`, text);
  }
  line('a message with 400 other sessions, beside none', await compare(many.write, few.write, 50), 1.5);
}

/** From the text to every device that reads it, with and without the storing of what each device then knows. */
async function benchMessages(devices: number) {
  const { all, frames, write } = await meet(devices);
  const bare = () => {
    for (let frame = 0; frame < frames; frame += 1) {
      bareEncrypt();
      bareDecrypt();
    }
  };
  // Keeps a round at about 400 frames however many devices there are: 1 frame gives 400 sends, 19
  // frames would give 22.
  const times = Math.ceil(400 / frames);
  const stored = await compare(write, bare, times);
  // Has to come after the first comparison, since the saving is not switched on again.
  for (const { phone } of all) phone.records.saveSecure = async () => {};
  const unstored = await compare(write, bare, times);
  line(`a message to everybody, ${devices} device${devices === 1 ? '' : 's'} a side`, unstored);
  time('  saving the sessions takes besides', stored.ms - unstored.ms);
}

async function benchHandshakes(ann: TestInstall, bob: TestInstall) {
  const [own, peer] = await Promise.all(
    [ann, bob].map(async ({ phone, manager }) => {
      const identity = await phone.records.loadSecure<Parameters<typeof packBundle>[0]>(manager.engine.idKey);
      if (!identity) throw new Error('There is no identity');
      return identity;
    }),
  );
  if (!own || !peer) return;
  const { oneTimePreKeys, ...bundle } = packBundle(peer);
  const published = { ...bundle, oneTimePreKey: oneTimePreKeys[0] };
  const handshake = () => {
    const { header } = initiate(own, 'ann', 'bob', unpackBundle(published));
    respond(peer, 'bob', 'ann', header);
  };

  const { secretKey, publicKey } = crypto.x25519KeyPair();
  const signer = crypto.ed25519KeyPair();
  const signature = crypto.ed25519Sign(key, signer.secretKey);
  // Counted for both sides together, as the handshake above runs both.
  const bare = () => {
    crypto.ed25519Verify(signature, key, signer.publicKey);
    crypto.x25519PublicKey(crypto.randomBytes(32));
    for (let secret = 0; secret < 8; secret += 1) crypto.x25519SharedSecret(secretKey, publicKey);
    for (let chain = 0; chain < 6; chain += 1) crypto.hkdfSha256(key, salt, label, 32);
  };
  line('a handshake, both sides', await compare(handshake, bare, 20));
}

async function benchPasswords() {
  const secret = crypto.utf8ToBytes('correct horse battery staple');
  const work = () => crypto.pbkdf2Sha256(secret, salt, 600000, 32);
  const bare = () => promisify(pbkdf2)(secret, salt, 600000, 32, 'sha256');
  // One derivation a round, and five rounds instead of fifteen, as 600,000 iterations take long
  // enough to be timed singly.
  line('600,000 rounds of PBKDF2', await compare(work, bare, 1, 5));
}

/** The phone's form of the cryptography, which here works with Node's own library in place of the native one. */
export async function benchCrypto() {
  const backEnd = createTestBackEnd();
  const [ann, bob] = [await createListedInstall(backEnd, 'ann'), await createListedInstall(backEnd, 'bob')];
  title("The messenger's encryption (the phone's form, with Node's library for the native one)");
  await benchChain(ann, bob);
  await benchMessages(1);
  await benchMessages(10);
  await benchManySessions();
  await benchHandshakes(ann, bob);
  await benchPasswords();
}
