/*
 * Opens the stored chats, wires the parts of the messenger together around one store and one
 * context, and runs them until close. Incoming envelopes go from the relay through intake to
 * receiving, while outgoing ones pass through the envelope sender, which marks rows as failed when
 * it gives up. Store changes, changes of the sign-in state and two timers drive the rest. Parts
 * reach each other directly or through closures, some of which name constants declared further
 * down, so nothing may start before all parts exist.
 */
import { ignoreFailure } from '#/base/inBackground';
import { log } from '#/base/log';
import { growingPauses } from '#/base/wait';
import { createEnvelopeSender } from '../core/envelopeSender';
import { fanoutDelays } from '../core/groupSend';
import { type RecordStore, WrongKey } from '../core/recordStore';
import type { Rest } from '../core/rest';
import type { MessengerAuth } from '../core/session';
import type { TileSeams } from '../seams/tileSeams';
import { createCalls } from './calls';
import type { Chat } from './chat';
import { createConversations } from './conversations';
import { createDirectory } from './directory';
import { createEncryption } from './encryption';
import type { EngineContext } from './engineContext';
import { createGroupLists } from './groups/groupLists';
import { createGroupReceiving } from './groups/groupReceiving';
import { createGroupSending } from './groups/groupSending';
import { createMembership } from './groups/membership';
import { createHistoryReceiving } from './history/historyReceiving';
import { createHistorySending } from './history/historySending';
import { createIntake } from './intake';
import { createOwnDevices } from './ownDevices';
import { createPeople } from './people';
import { createReading } from './reading';
import { createReceiving } from './receiving';
import type { ChatMessage } from './records';
import { createRemoval } from './removal';
import { createSafety } from './safety';
import { createSending } from './sending';
import { createShoutCards } from './shoutCards';
import { openChatStore } from './store/chatStore';
import { createThreadSettings } from './threadSettings';
import { createUnreadable } from './unreadable';

const CATCH_UP_PAUSE_MS = 5000;
const TYPING_PAUSE_MS = 2000;
const LONGEST_OPENING_PAUSE_MS = 15_000;

interface EngineOptions {
  /** Already signed in. The caller closes it. */
  auth: MessengerAuth;
  rest: Rest;
  records: RecordStore;
  /** The host's present capabilities. */
  seams?(): TileSeams;
  now?(): number;
  /** Told how far an older install's messages have been taken over, from 0 to 1. */
  onProgress?(part: number): void;
  fanoutDelays?: typeof fanoutDelays;
}

export type ChatEngine = Awaited<ReturnType<typeof openChatEngine>>;

/**
 * Opens the chats of the signed-in account. Resolves when everything stored has been read; before that no message is
 * received and nothing is written. While the phone does not give out the key of its records, reading is repeated until
 * `signal` aborts it. Fails with `WrongKey` where they can never be read.
 */
export async function openChatEngine(options: EngineOptions, signal?: AbortSignal) {
  const { auth, rest, records, seams = (): TileSeams => ({}), now = () => Date.now() } = options;
  const { session } = auth.get();
  if (!session) throw new Error('The messenger is not signed in');
  const me = session.userId;
  // The account is fixed here for the life of the engine, although its session token may change
  // later.
  const store = await untilOpened(() => openChatStore(records, me, now, options.onProgress), signal);

  let closed = false;
  const encryption = createEncryption({
    me,
    auth,
    changes: store.changes,
    seams,
    services: () => ({ records: records.of(me), rest }),
    // The parts named in these two callbacks are declared further down. Calling either before
    // those lines have run would throw, which is why encryption is started only after the wiring.
    onKeyChange(peer, findings) {
      safety.onKeyChange(peer, findings);
      membership.onNewPhone(peer);
    },
    onSessionReestablished(peer) {
      unreadable.releaseKept(peer);
      sending.resendUnconfirmed(peer);
      membership.informAgain(peer);
      groupSending.resendUnconfirmed(peer);
    },
  });
  const { manager } = encryption;
  const relay = auth.actions;
  const sender = createEnvelopeSender({
    manager,
    relay,
    records: records.of(me),
    userId: me,
    resendFile: ({ to, id, groupId }) =>
      groupId ? groupSending.resendFile(to, groupId, id) : sending.resendFile(to, id),
    // A direct text is wanted while its row exists. A group text is dropped only if its row is
    // gone while the group is still there.
    isWanted({ to, id, groupId }) {
      if (!groupId) return store.messages.has(to, id);
      // Leaving a group removes its rows, and the last texts still go out.
      return store.byGroup.has(groupId, id) || !store.groups.has(groupId);
    },
    onGivenUp({ to, id, groupId }) {
      // A group's text that somebody has was sent, although another member cannot be reached.
      const fail = (row: ChatMessage): ChatMessage =>
        row.status === 'sent' && !row.deliveredTo?.length ? { ...row, status: 'failed' } : row;
      // The change is made on the row as it is now, so a text already confirmed as delivered keeps
      // its status.
      if (groupId) store.byGroup.change(groupId, id, fail);
      else store.messages.change(to, id, fail);
    },
  });

  for (const threads of [store.messages, store.byGroup]) {
    // Only own rows give an id, since flatMap drops the empty arrays. Of an own row a, a received
    // b and an own c, the sender forgets a and c.
    threads.onRemoved = (rows) => sender.forget(new Set(rows.flatMap(({ id, out }) => (out ? id : []))));
  }

  const context: EngineContext = {
    me,
    store,
    rest,
    // When auth has no session at the moment, the one from opening stands in, so the parts need
    // not handle a missing session.
    session: () => auth.get().session ?? session,
    relay,
    seams,
    now,
    isClosed: () => closed,
    fanoutDelays: options.fanoutDelays ?? fanoutDelays,
    manager,
    send: sender.encryptAndRelay,
    sendLater: sender.sendLater,
    relayNow: (to, ciphertext, toDevice) => relay.relaySend(to, ciphertext, { toDevice, life: 0 }),
    noteReceipts: sender.noteReceipts,
    // Looks up receiving at the time of the call, because it is created after the parts that are
    // given this context.
    receiveAgain: (from, text, sentAt) => receiving.receive(from, text, { sentAt }),
  };

  // The order of these lines matters: a part that is handed over directly must already exist, as
  // people must for directory. Where that is impossible, a closure is used, as for ownDevices in
  // onSaved.
  const safety = createSafety(context);
  const people = createPeople(context, { onSaved: (person) => ownDevices.syncContact(person) });
  const directory = createDirectory(context, people);
  const conversations = createConversations(context, people);
  const reading = createReading(context);
  const threadSettings = createThreadSettings(context);
  const unreadable = createUnreadable(context, directory);
  const shoutCards = createShoutCards(context);
  const sending = createSending(context, { conversations, directory, people, safety });
  const calls = createCalls(context, conversations);

  const groupSending = createGroupSending(context, sending);
  // refresh can be passed without its object because it works on closures and not on `this`.
  const membership = createMembership(context, groupSending, directory.refresh);
  const groupReceiving = createGroupReceiving(context, { groupSending, membership, reading });
  const groupLists = createGroupLists(context);

  const historyReceiving = createHistoryReceiving(context, { conversations, directory, people, membership });
  const historySending = createHistorySending(context);
  const ownDevices = createOwnDevices(context, historySending.start);

  const receiving = createReceiving(context, {
    conversations,
    directory,
    people,
    reading,
    threadSettings,
    groups: groupReceiving,
    history: historyReceiving,
    calls: calls.signals,
  });
  const removal = createRemoval(context, {
    askForGroupNews: membership.askForNews,
    calls,
    async forgetKeys() {
      // The sender is emptied first, and waited for, before the wipe makes new keys and tells the
      // relay this device's id again.
      await sender.clear();
      await encryption.wipe();
    },
    handleOf: people.handleOf,
    isInGroupWith: membership.isInGroupWith,
    forget() {
      for (const part of [reading, receiving, unreadable]) part.clear();
    },
    forgetFrom: groupReceiving.forgetFrom,
  });

  // If two parts have a member of the same name, the later one wins silently, so names must be
  // unique across parts. Getters such as bootstrapFailed must survive the joining: copied as plain
  // values they would stay as they were at opening.
  const chat: Chat = join(
    conversations.reads,
    threadSettings.reads,
    people.reads,
    directory.reads,
    safety.reads,
    shoutCards.reads,
    removal.reads,
    groupLists.reads,
    historyReceiving.reads,
    historySending.reads,
    encryption.reads,
    calls.reads,

    conversations.actions,
    threadSettings.actions,
    people.actions,
    safety.actions,
    shoutCards.actions,
    reading.actions,
    sending.actions,
    removal.actions,
    groupLists.actions,
    groupSending.actions,
    membership.actions,
    ownDevices.actions,
    calls.actions,
  );

  /** Marks own messages as failed whose sending was interrupted when the app ended. */
  function failUnfinished() {
    for (const threads of [store.messages, store.byGroup]) {
      for (const id of threads.ids()) {
        for (const row of threads.rows(id)) {
          if (row.out && row.status === 'sending') threads.patch(id, row.id, { status: 'failed' });
        }
      }
    }
  }

  /** Removes what has expired, and tries again what had to wait. */
  function catchUp() {
    // A row expires at the very moment of expiresAt: with 5000 it goes when the clock shows 5000.
    // Rows without the field stay.
    const isExpired = ({ expiresAt }: { expiresAt?: number }) => expiresAt !== undefined && expiresAt <= now();
    store.messages.removeRows(isExpired);
    store.byGroup.removeRows(isExpired);
    calls.register();
    encryption.followOpening();
    // The steps above also run offline. Those below ask other devices or the back end for
    // something, so they wait for a connection.
    if (auth.get().status !== 'online') return;
    directory.refresh();
    shoutCards.refresh();
    groupReceiving.askForKeys();
    removal.retry();
  }

  let wasOnline = false;
  let toldMuted = '';
  /** The back end keeps one list of muted threads for an account: only the phone that holds the account changes it. */
  let mayTellMuted = false;
  function onAuth() {
    // Comes first so that the keys below are replenished by the new manager. Listeners are told by
    // hand, as a new manager is no change in the store.
    if (encryption.renew()) store.changes.tell();
    const isOnline = auth.get().status === 'online';
    // auth may report many changes while online, but only the step from offline to online catches
    // up at once.
    if (isOnline && !wasOnline) {
      manager().replenishDeviceKeys().catch(ignoreFailure);
      catchUp();
    }
    wasOnline = isOnline;
  }
  function tellMuted() {
    if (!mayTellMuted || closed) return;
    const threads = store.muted.ids();
    const text = JSON.stringify(threads);
    // This runs on every store change, so the list is compared as text with the last one told. The
    // same threads in another order count as a change.
    if (text === toldMuted) return;
    toldMuted = text;
    seams().onMuteChanged?.(threads);
  }

  // Must run before anything can be sent. At this point a row still marked as sending can only
  // come from an earlier run; later, texts on their way would be marked as failed too.
  failUnfinished();
  encryption.start();
  safety.settleLegacyNotice().catch(ignoreFailure);
  auth.untilHeld().then(() => {
    mayTellMuted = true;
    // Changes made before the account was held were passed over, so the present list is told now.
    tellMuted();
  }, ignoreFailure);
  const intake = createIntake(context, { receiving, safety, unreadable });
  // Undone in this order at closing: the relay is let go before intake closes, so no envelope
  // reaches a closed intake.
  const stops = [
    store.changes.subscribe(tellMuted),
    store.changes.subscribe(calls.followMembers),
    auth.subscribe(onAuth),
    relay.subscribeIncoming(intake.take),
    intake.close,
  ];
  const timers = [setInterval(catchUp, CATCH_UP_PAUSE_MS), setInterval(threadSettings.forgetTyping, TYPING_PAUSE_MS)];
  calls.register();
  // Handles the state that auth already has, in case the connection was there before the
  // subscription.
  onAuth();
  // Not waited for, so the engine is handed out while unfinished envelopes are still being worked
  // through.
  receiving.resume().catch((error) => log.error('receive', 'what was unfinished', error));
  historySending.resume();

  return {
    me,
    chat,
    /** Calls the listener after every change of state. */
    subscribe: store.changes.subscribe,
    /** Done once everything that has changed until now is on the phone. */
    stored: store.stored,
    /** Ends calls that timed out in the background, and looks up photos again. */
    onForeground() {
      calls.onForeground();
      // Before catchUp, whose refresh then finds every known user due. Offline, the lookups start
      // once the connection is back.
      directory.forgetAges();
      catchUp();
    },
    /** Writes what is left. */
    async close() {
      // Calls end first, while the relay and the store still work. The store closes last, since
      // the parts closed before it may still write.
      await calls.end();
      calls.close();
      closed = true;
      for (const stop of stops) stop();
      for (const timer of timers) clearInterval(timer);
      sender.close();
      encryption.close();
      await store.close();
    },
  };
}

async function untilOpened<Opened>(open: () => Promise<Opened>, signal?: AbortSignal): Promise<Opened> {
  const pauses = growingPauses(500, LONGEST_OPENING_PAUSE_MS);
  for (;;) {
    // The signal is checked before each attempt, so an abort during a pause takes effect when that
    // pause ends.
    if (signal?.aborted) throw new Error('The chats are not wanted any more');
    try {
      return await open();
    } catch (error) {
      // Waiting cannot help against a wrong key, so this error goes to the caller. Any other
      // counts as passing and is tried again, after pauses that grow from half a second to 15.
      if (error instanceof WrongKey) throw error;
      log.warn('chat', 'the stored chats cannot be read yet', error);
      await pauses.wait();
    }
  }
}

/**
 * Works through the tuple one part at a time: Joined<[A, B]> becomes A & B & object.
 */
type Joined<Parts> = Parts extends [infer First, ...infer Others] ? First & Joined<Others> : object;

/** Joins all members into one object and keeps getters as getters. */
const join = <Parts extends object[]>(...parts: Parts) =>
  Object.defineProperties({}, Object.assign({}, ...parts.map(Object.getOwnPropertyDescriptors))) as Joined<Parts>;
