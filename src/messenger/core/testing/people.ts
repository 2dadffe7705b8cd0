/*
 * Runs a messenger client for each person without a user interface: sign-in, key manager, envelope
 * sender and group orchestrator over the memory of a test phone. Incoming frames go from the relay
 * through the manager to `show`, which adds a line to `shown`; outgoing texts leave through the
 * sender or the orchestrator. A restart replaces the session, manager and sender, while the phone,
 * the group keys, the ids seen and `shown` stay, so a text repeated after it is still recognised.
 */
import { CryptoManager } from '../crypto/cryptoManager';
import { GroupKeyStore } from '../crypto/groupKeyStore';
import { type Envelope, type GroupRecord, messageEnvelope, selfSyncEnvelope } from '../envelope';
import { parseEnvelope } from '../envelopeParser';
import { createEnvelopeSender } from '../envelopeSender';
import { createSendOrchestrator, fanoutDelays } from '../groupSend';
import { newMsgId } from '../messages';
import type { RelayFrame } from '../relay';
import { createRest } from '../rest';
import { createMessengerAuth } from '../session';
import { createTestPhone } from './phone';

/** Where people meet in a test: the address of a back end, and a way to get a hand-off token for somebody. */
export interface Meeting {
  url: string;
  token(username: string): Promise<string>;
}

/** How a device shows a text. Tests compare these, so that a text which arrives twice or elsewhere is found out. */
export const shownAs = (from: string, to: string, text: string) => `${from} to ${to}: ${text}`;

/** Takes each frame once and acknowledges it when `take` is done with it, never before, unless `take` gives false. */
function readFrames(
  auth: ReturnType<typeof createMessengerAuth>,
  take: (frame: RelayFrame & { kind: 'message' }) => Promise<boolean>,
) {
  // An id is in `taken` while its frame is being worked on and in `read` once that has succeeded.
  // `working` holds the promises that the returned function has to wait for.
  const taken = new Set<string>();
  const read = new Set<string>();
  const working = new Set<Promise<void>>();
  const stop = auth.actions.subscribeIncoming((frame) => {
    if (frame.kind !== 'message') return;
    // The frame was dealt with before, so it is acknowledged again without a second `take`; the
    // first acknowledgement may have been lost.
    if (read.has(frame.id)) return auth.actions.relayRecv(frame.id);
    // The first delivery is still in work and will acknowledge the frame itself.
    if (taken.has(frame.id)) return;
    taken.add(frame.id);
    const work = take(frame).then((done) => {
      working.delete(work);
      // Cleared whatever the outcome: a frame that `take` refused is in neither set, so its next
      // delivery is tried afresh.
      taken.delete(frame.id);
      if (!done) return;
      read.add(frame.id);
      auth.actions.relayRecv(frame.id);
    });
    working.add(work);
  });
  // Unsubscribing comes first, because `Promise.all` waits only for the work present when it is
  // called.
  return async () => {
    stop();
    await Promise.all(working);
  };
}

async function signIn(meeting: Meeting, username: string, records: ReturnType<typeof createTestPhone>['store']) {
  const rest = createRest(meeting.url);
  const auth = createMessengerAuth({ rest, records, url: meeting.url });
  await auth.start(await meeting.token(username));
  const { session } = auth.get();
  if (!session) throw new Error(`${username} could not sign in`);
  return { auth, rest, session: session.session, userId: session.userId };
}

/** A person's phone with as much of a chat as it takes to write and to read. */
export async function createPerson(meeting: Meeting, username: string, { silenceLimit = 20000 } = {}) {
  const phone = createTestPhone();
  const shown: string[] = [];
  const groups = new Map<string, GroupRecord>();
  const keys = new GroupKeyStore();
  const waitingForKey: { src: string; envelope: Envelope }[] = [];
  let unreadable = 0;
  let files = true;

  async function start() {
    // Must come before `signIn`, which is given the new record store.
    phone.restart();
    const entered = await signIn(meeting, username, phone.store);
    const { auth, rest, session, userId } = entered;
    const manager = new CryptoManager(session, userId, {
      records: phone.store.of(userId),
      rest,
    });
    const sender = createEnvelopeSender({
      manager: () => manager,
      relay: auth.actions,
      records: phone.store.of(userId),
      userId,
      resendFile: async () => {},
      isWanted: () => true,
      onGivenUp: () => {},
      silenceLimit,
    });
    // Keys are published and the device is registered before the relay learns its id and frames
    // are read.
    await manager.publish();
    await manager.registerAtFirstStart();
    auth.actions.relaySetDevice(manager.myDeviceId, true);
    const finish = readFrames(auth, async ({ ciphertext, src }) => {
      const result = await manager.onCiphertext(ciphertext, src);
      // Giving false leaves the frame unacknowledged.
      if (!result) return false;
      if ('text' in result) {
        // The text is already decrypted here but neither shown nor filed nor acknowledged, which
        // is the state of an app that ended too early.
        if (!files) return false;
        show(result.peerId, parseEnvelope(result.text));
        // Awaited before true is given, so the acknowledgement follows the filing and never
        // overtakes it.
        await result.filed();
      }
      // Counted and still acknowledged. If the manager supplies a ping, it goes back to the peer,
      // to the device named with it.
      if ('undecryptable' in result) {
        unreadable += 1;
        if (result.ping) auth.actions.relaySend(result.peerId, result.ping, { toDevice: result.pingDevice });
      }
      return true;
    });
    return { ...entered, manager, sender, finish };
  }
  let app = await start();
  const { userId } = app;
  function close() {
    app.auth.close();
    app.sender.close();
    app.manager.close();
  }

  /** What may have been lost comes twice. */
  const seen = new Set<string>();
  // `add` gives the set itself, never undefined, so the second half is true for each new id and
  // serves to note it.
  function isNew(id: string) {
    return !seen.has(id) && seen.add(id) !== undefined;
  }

  function show(src: string, envelope: Envelope) {
    if (envelope.k === 'm' && isNew(envelope.id)) shown.push(shownAs(src, userId, envelope.body));
    // A copy of what another device of the same person sent. It is accepted from the own user id
    // only, and shown as going to `envelope.to`.
    if (envelope.k === 'sync' && src === userId) {
      const copy = parseEnvelope(envelope.m);
      if (copy.k === 'm' && isNew(copy.id)) shown.push(shownAs(src, envelope.to, copy.body));
    }
    if (envelope.k === 'gsk') {
      keys.accept(envelope.g, src, envelope.d);
      // `splice(0)` empties the list before the texts are shown again. One whose key is still
      // missing is put back by `show` and waits for the next key, without an endless loop.
      for (const waiting of waitingForKey.splice(0)) show(waiting.src, waiting.envelope);
    }
    // Group texts are told apart by the key store and not by `seen`. One that comes before its key
    // waits in `waitingForKey`.
    if (envelope.k === 'g' && !keys.wasOpened(envelope.e)) {
      if (keys.canDecrypt(envelope.e)) shown.push(shownAs(src, envelope.e.g, keys.decrypt(envelope.e)));
      else waitingForKey.push({ src, envelope });
    }
  }

  // The orchestrator outlives restarts, so it reaches the manager and the sender through functions
  // that read `app` at each call.
  const orchestrator = createSendOrchestrator({
    me: () => userId,
    isClosed: () => false,
    manager: () => app.manager,
    groupKeys: () => keys,
    persistGroupKeys: async () => {},
    fanoutSend: (...envelope) => app.sender.encryptAndRelay(...envelope),
    sendLater: (...envelope) => app.sender.sendLater(...envelope),
    dispatchMedia: async () => false,
    group: (id) => groups.get(id),
    groupTimer: () => 0,
    diag: () => {},
    newId: newMsgId,
    fanoutDelays: (count) => fanoutDelays(count, 50),
    ui: {
      hold: () => {},
      clearHold: () => {},
      markUnsent: () => {},
      replaceHeldText: async () => {},
      appendOwnMedia: () => {},
      setStatus: () => {},
    },
  });

  return {
    userId,
    username,
    shown,
    groups,
    unreadable: () => unreadable,
    // Getters, since `restart` puts a new object in `app`; a plain property would go on giving the
    // closed manager.
    get manager() {
      return app.manager;
    },
    get auth() {
      return app.auth;
    },
    // The copy for the writer's own devices wraps the same envelope with the same id, which lets
    // `isNew` drop a repeat there too.
    async write(to: string, text: string) {
      const id = newMsgId();
      const envelope = messageEnvelope(id, text);
      await app.sender.encryptAndRelay(to, envelope, { id }, selfSyncEnvelope(to, envelope, Date.now()));
    },
    writeToGroup: (id: string, text: string) => orchestrator.sendGroup({ groupId: id, text }),
    /** From now until the next restart texts are opened and no more: the app has ended before it could file them. */
    stopFiling() {
      files = false;
    },
    /** The app ends and starts again with what it has stored. */
    async restart() {
      // Frames in work still need the open manager and relay to be filed and acknowledged, so this
      // comes before `close`. Filing is allowed again before `start`, which begins to read frames.
      await app.finish();
      close();
      files = true;
      app = await start();
    },
    close,
  };
}

export type TestPerson = Awaited<ReturnType<typeof createPerson>>;
