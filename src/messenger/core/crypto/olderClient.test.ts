/*
 * Lets the current manager talk to a small imitation of an older client while frames cross,
 * overtake each other and arrive late. Both sides are wrapped as ends that write and read
 * ciphertext, and a seeded random source decides who writes and which waiting frame is delivered.
 * A failed read at the older end can produce a ping, which travels back like any other frame.
 * After each storm both directions must work again, and the texts that the current manager could
 * not read are counted.
 */
import { ignoreEnvelope } from '../envelope';
import {
  createListedInstall,
  createTestBackEnd,
  createTestClock,
  randomFrom,
  type TestBackEnd,
  type TestInstall,
} from '../testing';
import { decrypt, encrypt } from './chains';
import { type ChainSession, type HandshakeHeader, unpackBundle } from './handshake';

/**
 * The header goes out with each message until something has been read; the session from before a
 * new beginning is kept just as long.
 */
interface Held {
  s: ChainSession;
  header?: HandshakeHeader;
  before?: ChainSession;
}

interface End {
  write(text: string): Promise<string>;
  read(ciphertext: string): Promise<{ text?: string; ping?: string }>;
}

/** A client as they were before: it forgets a session as soon as another one works, and knows no repeats. */
function olderClient({ id, user, clock, manager }: TestInstall, peer: TestInstall, { rest }: TestBackEnd): End {
  const { engine } = manager;
  let held: Held | undefined;
  let failures = 0;
  let lastTry = 0;

  // Claims a one-time key and replaces the held session at once, before the peer has answered.
  async function begin(before?: ChainSession) {
    const claimed = await rest.claimDevicePreKey(user, peer.user, peer.id);
    const { session, header } = engine.initiate(id, peer.id, unpackBundle(claimed));
    held = { s: session, header, before };
    return held;
  }
  const seal = ({ s, header }: Held, text: string) =>
    JSON.stringify({ ...encrypt(s, user, text, header), fromDevice: id, srcDevice: id });

  return {
    write: async (text) => seal(held ?? (await begin()), text),

    async read(ciphertext) {
      const message = JSON.parse(ciphertext);
      const header: HandshakeHeader | undefined = message.x3dh;
      const answer = () => header && engine.respond(id, peer.id, header);
      // The held session comes first, or the header if there is none. When both have begun, the
      // larger id gives way: "bob." sorts after "ann.", so bob takes ann's session while ann keeps
      // her own. The last way opens late frames of the session before.
      const ways = [() => held?.s ?? answer(), () => (id > peer.id ? answer() : undefined), () => held?.before];
      for (const way of ways) {
        try {
          const s = way();
          if (!s) continue;
          const text = decrypt(s, message);
          // The one-time key is used up only after the text has opened, so a frame that fails does
          // not cost a key.
          if (header && s !== held?.s) await engine.consumeOpk(header.opkId);
          held = { s };
          failures = 0;
          return { text };
        } catch {
          // The next way may work.
        }
      }
      failures += 1;
      // One unreadable frame without a header is let pass, as it may just be late. A new session
      // is begun at most once in 15 seconds, which is five steps of the storm.
      if ((held && !header && failures < 2) || clock.now() - lastTry < 15000) return {};
      lastTry = clock.now();
      return { ping: seal(await begin(held?.s), ignoreEnvelope()) };
    },
  };
}

const thisClient = ({ manager }: TestInstall, peer: TestInstall): End => ({
  write: async (text) => (await manager.encryptToAll(peer.user, text))[0]?.ciphertext ?? '',
  // Spreading null gives an empty object, so a frame that was not read has no text and is counted.
  read: async (ciphertext) => ({ ...(await manager.onCiphertext(ciphertext, peer.user)) }),
});

beforeEach(() => {
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});

/** Gives how many texts of the older client were never read. */
async function storm(user: string, olderUser: string, seed: number) {
  const random = randomFrom(seed);
  const backEnd = createTestBackEnd();
  // Both installs share the clock, so one step moves time for both.
  const clock = createTestClock();
  const install = await createListedInstall(backEnd, user, { clock });
  const older = await createListedInstall(backEnd, olderUser, { clock });
  const ends = [thisClient(install, older), olderClient(older, install, backEnd)] as const;
  const back = [ends[1], ends[0]] as const;
  const travelling: { from: End; to: End; ciphertext: string }[] = [];
  let unread = 0;

  async function deliver() {
    // Takes any waiting frame, not the oldest, so frames overtake each other. There must be at
    // least one.
    const [{ from, to, ciphertext }] = travelling.splice(random(travelling.length), 1) as [(typeof travelling)[0]];
    const { text, ping } = await to.read(ciphertext);
    if (text === undefined && to === ends[0]) unread += 1;
    if (ping) travelling.push({ from: to, to: from, ciphertext: ping });
  }
  for (let step = 0; step < 60; step += 1) {
    clock.time += 3000;
    const [from, to] = random(2) === 0 ? ends : back;
    if (random(2) === 0) travelling.push({ from, to, ciphertext: await from.write('storm') });
    // The draw is 0 to 5: with three frames waiting, half of the draws deliver one, and with six
    // or more each does.
    if (travelling.length > random(6)) await deliver();
  }
  while (travelling.length > 0) await deliver();
  // One frame each way and one more, with no loss allowed.
  for (const [from, to] of [ends, back, ends]) {
    expect(await to.read(await from.write('calm'))).toMatchObject({ text: 'calm' });
  }
  return unread;
}

// When both begin at once, the part that each plays depends on the order of their names.
test.each([
  ['ann', 'bob'],
  ['bob', 'ann'],
])(
  '%s reads the older client of %s while frames cross and come late, and both end up in one session',
  async (...users) => {
    let unread = 0;
    // Each storm has 60 steps; half of them write, and half of those are by the older client, so
    // 20 seeds give about 300 texts.
    for (let seed = 1; seed <= 20; seed += 1) unread += await storm(...users, seed);
    // It drops a session while texts under it are still on their way; few of some 300 may be lost to that.
    expect(unread).toBeLessThanOrEqual(10);
  },
);
