import { pbkdf2 } from 'node:crypto';
import { promisify } from 'node:util';
import { decrypt, encrypt } from '#/messenger/core/crypto/chains';
import { initiate, packBundle, respond, unpackBundle } from '#/messenger/core/crypto/handshake';
import {
  createListedInstall,
  createTestBackEnd,
  createTestClock,
  type TestInstall,
} from '#/messenger/core/crypto/testing';
import * as crypto from '#/platform/crypto';

const text = JSON.stringify({ k: 'm', id: 'lq3v8d2k0a1b2c', body: 'I am there at nine. Call me when you have left.' });

/** The middle of several runs each, taken in turns, so that a busy moment of the machine meets both alike. */
async function compare(work: () => unknown, bare: () => unknown, times: number, rounds = 15) {
  const measure = async (run: () => unknown) => {
    const start = performance.now();
    for (let time = 0; time < times; time += 1) await run();
    return (performance.now() - start) / times;
  };
  const middle = (taken: number[]) => taken.sort((a, b) => a - b)[Math.floor(taken.length / 2)] ?? Number.NaN;
  const [worked, yardstick]: [number[], number[]] = [[], []];
  for (let round = 0; round < rounds; round += 1) {
    worked.push(await measure(work));
    yardstick.push(await measure(bare));
  }
  return { ms: middle(worked), ratio: middle(worked) / middle(yardstick) };
}

const perSecond = (ms: number) => `${Math.round(1000 / ms)} a second`;
const say = (what: string, { ms, ratio }: { ms: number; ratio: number }) =>
  console.log(`  ${what}: ${perSecond(ms)}, ${ratio.toFixed(2)} times the bare primitives`);

// The steps of one message with nothing around them.
const key = crypto.randomBytes(32);
const salt = new Uint8Array(32);
const label = crypto.utf8ToBytes('a label as long as those of the messenger');
const plain = crypto.utf8ToBytes(text);
const nonce = crypto.randomBytes(24);
const sealed = crypto.xchacha20poly1305Seal(key, nonce, plain);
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
  const begin = () => {
    const peer = unpackBundle(bob.manager.engine.packBundle());
    const { session, header } = ann.manager.engine.initiate('ann', 'bob', peer);
    return { session, answered: bob.manager.engine.respond('bob', 'ann', header) };
  };
  const { session, answered } = begin();
  // As many as the comparison below opens.
  const messages = Array.from({ length: 15 * 400 }, () => encrypt(session, 'ann', text));
  let next = 0;
  const open = () => decrypt(answered, messages[next++] as (typeof messages)[0]);
  say('opening', await compare(open, bareDecrypt, 400));
  const write = () => encrypt(session, 'ann', text);
  say('encrypting', await compare(write, bareEncrypt, 400));

  while (session.sendN < 20000) write();
  const fresh = begin();
  const { ratio } = await compare(write, () => encrypt(fresh.session, 'ann', text), 400);
  console.log(`  after 20,000 messages encrypting takes ${ratio.toFixed(2)} times as long as at first`);

  const gap = begin();
  for (let lost = 0; lost < 400; lost += 1) encrypt(gap.session, 'ann', text);
  const late = encrypt(gap.session, 'ann', text);
  const start = performance.now();
  decrypt(gap.answered, late);
  console.log(
    `  the longest piece of work, a message after 400 lost ones: ${(performance.now() - start).toFixed(1)} ms`,
  );
}

/** Two people who have written to each other before, each with so many devices. */
async function meet(devices: number) {
  const backEnd = createTestBackEnd();
  const clock = createTestClock();
  const people: TestInstall[][] = [];
  for (const user of ['ann', 'bob']) {
    const anchor = await createListedInstall(backEnd, user, { clock });
    const installs = [anchor];
    while (installs.length < devices) installs.push(await createListedInstall(backEnd, user, { clock, anchor }));
    people.push(installs);
  }
  const all = people.flat();
  const send = async (from: TestInstall, to: string) => {
    const frames = await from.manager.encryptToAll(to, text, text);
    const read = frames.map((frame) => all.find(({ id }) => id === frame.toDevice)?.receive(frame, from));
    for (const result of await Promise.all(read))
      if (!result || !('text' in result)) throw new Error('A text was lost');
    return frames.length;
  };
  const [ann, bob] = people as [[TestInstall], TestInstall[]];
  await send(ann[0], 'bob');
  for (const device of bob) await send(device, 'ann');
  return { all, frames: await send(ann[0], 'bob'), write: () => send(ann[0], 'bob') };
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
  const times = Math.ceil(400 / frames);
  const stored = await compare(write, bare, times);
  for (const { phone } of all) phone.records.saveSecure = async () => {};
  const unstored = await compare(write, bare, times);
  say(devices === 1 ? 'messages, 1 device a side' : `messages, ${devices} devices a side`, unstored);
  console.log(`    storing the sessions takes ${(stored.ms - unstored.ms).toFixed(2)} ms more`);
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
  const bare = () => {
    crypto.ed25519Verify(signature, key, signer.publicKey);
    crypto.x25519PublicKey(crypto.randomBytes(32));
    for (let secret = 0; secret < 8; secret += 1) crypto.x25519SharedSecret(secretKey, publicKey);
    for (let chain = 0; chain < 6; chain += 1) crypto.hkdfSha256(key, salt, label, 32);
  };
  say('handshakes, both sides', await compare(handshake, bare, 20));
}

async function benchPasswords() {
  const secret = crypto.utf8ToBytes('correct horse battery staple');
  const work = () => crypto.pbkdf2Sha256(secret, salt, 600000, 32);
  const bare = () => promisify(pbkdf2)(secret, salt, 600000, 32, 'sha256');
  const { ms, ratio } = await compare(work, bare, 1, 5);
  console.log(`  600,000 rounds of PBKDF2: ${ms.toFixed(0)} ms, ${ratio.toFixed(2)} times the bare primitive`);
}

/** The phone's form of the cryptography, which here works with Node's own library in place of the native one. */
export async function benchCrypto() {
  const backEnd = createTestBackEnd();
  const [ann, bob] = [await createListedInstall(backEnd, 'ann'), await createListedInstall(backEnd, 'bob')];
  console.log("Encryption (the phone's form, with Node's library for the native one)");
  await benchChain(ann, bob);
  await benchMessages(1);
  await benchMessages(10);
  await benchHandshakes(ann, bob);
  await benchPasswords();
}
