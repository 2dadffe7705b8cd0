import { ApiError } from '#/api/http';
import { ignoreFailure, inBackground } from '#/base/inBackground';
import { growingPauses } from '#/base/wait';
import type { RecordStore } from './recordStore';
import { RelayClient, RelayDevice, type RelayFrame, type RelaySendOptions, type RelayStatus } from './relay';
import { type MessengerSession, presentToken, type Rest } from './rest';

export interface MessengerAuthState {
  status: RelayStatus;
  session: MessengerSession | null;
  authState: 'loading' | 'authed' | 'signedout';
}

/** The most frames kept until the chats subscribe. The relay offers the others again. */
const EARLY_ROOM = 100;

const LONGEST_PAUSE_MS = 60_000;

/** A sign-in without an answer can be tried again, with another token: the back end may have used up the first one. */
export type SignInEnd = 'done' | 'refused' | 'unanswered';
const endOf = (error: unknown): SignInEnd => (error instanceof ApiError && error.isRefusal ? 'refused' : 'unanswered');

interface MessengerAuthOptions {
  rest: Rest;
  records: RecordStore;
  /** The address of the back end; its relay has the same one. */
  url: string;
  travelTime?: number;
  /** Gives another token of the main app's. Without it, a session that was ended stays so. */
  newHandoff?(): Promise<string>;
  /** The user has not opened Messages. Another phone that holds the account then keeps it until `holdAccount`. */
  startsHidden?: boolean;
}

export type MessengerAuth = ReturnType<typeof createMessengerAuth>;

/**
 * The messenger's own sign-in. It turns the token that the main app hands over into a session, once, and holds the
 * relay connection of that session. Nothing of it is stored: the next start of the messenger signs in anew.
 */
export function createMessengerAuth(options: MessengerAuthOptions) {
  const { rest, records, url, travelTime, newHandoff, startsHidden = false } = options;
  let state: MessengerAuthState = { status: 'connecting', session: null, authState: 'loading' };
  let device = new RelayDevice();
  let relay: RelayClient | undefined;
  let signedIn = false;
  let closed = false;
  /** The connection is closed in the background, since the relay sends pushes only to disconnected devices. */
  let away = false;
  /** During a call it stays open all the same, and for a moment after the messenger was closed. */
  let kept = false;
  /** This phone is the account's first device, or may take that place: only such a one speaks with the relay. */
  let isHolder = !startsHidden;
  let run = 0;

  const changes = createListeners<void>();
  const incoming = createListeners<RelayFrame>();
  /** The relay offers what waited there as soon as it is connected, often before the chats are ready to listen. */
  let early: RelayFrame[] = [];
  let missed = false;
  const revoked = createListeners<void>();
  const online = createListeners<void>();
  const taken = createListeners<{ from: number; until: number }>();
  const held = createListeners<void>();

  function set(change: Partial<MessengerAuthState>) {
    state = { ...state, ...change };
    changes.call();
  }

  function onStatus(status: RelayStatus) {
    // A relay that refuses the session does not say why: any other call does, and the session is opened again.
    const { session } = state;
    if (status === 'offline' && state.status === 'connecting' && session && newHandoff && mayConnect()) {
      rest.getFindable(session.session).catch(ignoreFailure);
    }
    // A new connection is offered every message again, but is not told again what has expired.
    if (status === 'connecting') {
      early = early.filter(({ kind }) => kind === 'expired');
      missed = false;
    }
    set({ status });
    if (status === 'online') online.call();
  }

  function onFrame(frame: RelayFrame) {
    if (incoming.any()) incoming.call(frame);
    else if (early.length < EARLY_ROOM) early.push(frame);
    else missed = true;
  }

  const mayConnect = () => isHolder && !closed && (!away || kept);

  function reconnect() {
    if (closed) return;
    relay?.pause();
    if (mayConnect()) relay?.resume();
  }

  function holdAccount() {
    if (isHolder) return;
    isHolder = true;
    if (mayConnect()) relay?.resume();
    held.call();
  }

  /** Holds the account unless another phone does. */
  async function holdIfFree({ session, userId }: MessengerSession) {
    const own = await records.loadPlain<string>(`crypto.deviceId.${userId}`).catch(() => null);
    const pauses = growingPauses(1000, LONGEST_PAUSE_MS);
    while (!isHolder && !closed) {
      const answer = await rest.listDevices(session).catch(() => null);
      const isTaken = answer?.devices?.some(({ deviceId, cert }) => !cert && deviceId !== own);
      if (isTaken || closed) return;
      if (answer) return holdAccount();
      await pauses.wait();
    }
  }

  /** Opens the account's session again, which the back end has ended. */
  async function openAgain(ended: string) {
    const { session } = state;
    if (!newHandoff || closed || session?.session !== ended) throw new Error('The session is not in use');
    const next = await rest.redeemHandoff(await newHandoff());
    if (closed || next.userId !== session.userId) throw new Error('The session is not in use');
    setTimeout(reconnect, 0);
    return next.session;
  }

  async function openRelay({ session, userId }: MessengerSession) {
    const deviceId = await records.loadPlain<string>(`crypto.deviceId.${userId}`).catch(() => null);
    if (closed) return;
    device = new RelayDevice();
    if (deviceId) device.set(deviceId, true);
    relay?.close();
    relay = new RelayClient({
      url: url.replace(/^http/, 'ws'),
      get session() {
        return presentToken(session);
      },
      device,
      travelTime,
      onStatus,
      onFrame,
      onTaken: (from, until) => taken.call({ from, until }),
      onRevoked: revoked.call,
    });
    if (mayConnect()) relay.connect();
    else relay.pause();
  }

  const actions = {
    async signInWithHandoff(token: string) {
      const session = await rest.redeemHandoff(token);
      rest.renewWith(openAgain);
      await openRelay(session);
      set({ session, authState: 'authed' });
      if (!isHolder) inBackground(holdIfFree(session));
    },

    applyUsername(username: string) {
      const { session } = state;
      if (!session || (session.username === username && session.usernameChosen)) return;
      set({ session: { ...session, username, usernameChosen: true } });
    },

    applyFindable(findable: boolean) {
      const { session } = state;
      if (session && session.findable !== findable) set({ session: { ...session, findable } });
    },

    applyPhotoShown(photoShown: boolean) {
      const { session } = state;
      if (session) set({ session: { ...session, photoShown } });
    },

    /** Gives whether the frame left now; otherwise it waits, as its options say. */
    relaySend(to: string, ciphertext: string, options?: RelaySendOptions & { life?: number }): boolean {
      return relay?.send(to, ciphertext, options) ?? false;
    },

    relayIsOnline: () => state.status === 'online',

    relayCarriedBy: () => relay?.carriedBy ?? 0,

    relayRecv(id: string) {
      relay?.recv(id);
    },

    subscribeIncoming(listener: (frame: RelayFrame) => void) {
      const remove = incoming.add(listener);
      for (const frame of early.splice(0)) listener(frame);
      if (missed) reconnect();
      return remove;
    },

    subscribeRevoked: revoked.add,

    relaySetDevice(id: string, primary: boolean) {
      if (device.set(id, primary)) reconnect();
    },

    relayReconnectNow() {
      if (!closed) relay?.reconnectNow();
    },

    relayHurry: () => relay?.hurry(),

    /** Closes the connection and opens another one. How the old one ends tells whether the relay has everything. */
    relayRenew: reconnect,

    /** Does so only once the old one has carried everything, however slow the line is. */
    relayRenewWhenCarried: () => relay?.renewWhenCarried(),

    relayIsRenewing: () => relay?.isRenewing === true,

    /** Keeps the connection while the app is in the background, until it is called with false. */
    relayKeep(on: boolean) {
      if (kept === on) return;
      kept = on;
      if (closed && !on) relay?.close();
      else if (away && on && isHolder) relay?.resume();
      else if (away) relay?.pause();
    },

    subscribeOnline: online.add,

    /** Tells up to when the relay has what left since when. */
    subscribeTaken: taken.add,
  };

  const signIn = (token: string) => actions.signInWithHandoff(token).then((): SignInEnd => 'done', endOf);

  return {
    get: () => state,
    subscribe: changes.add,
    actions,

    /** Signs in with the main app's token unless that has succeeded before. Gives nothing where a later call does. */
    async start(handoffToken: string | null): Promise<SignInEnd | undefined> {
      if (signedIn) return 'done';
      run += 1;
      const current = run;
      const end = handoffToken === null ? 'refused' : await signIn(handoffToken);
      if (current !== run || closed) return undefined;
      signedIn = end === 'done';
      // The landing page shows the failure.
      if (!signedIn) set({ authState: 'signedout' });
      return end;
    },

    holdAccount,

    /** Resolves when this phone may publish its keys. */
    untilHeld: () =>
      new Promise<void>((resolve) => {
        if (isHolder) return resolve();
        const stop = held.add(() => {
          stop();
          resolve();
        });
      }),

    setActive(active: boolean) {
      away = !active;
      if (closed) return;
      if (mayConnect()) relay?.resume();
      else relay?.pause();
    },

    /** A call that is still being ended keeps the connection until then. */
    close() {
      closed = true;
      if (!kept) relay?.close();
    },
  };
}

/** Called in the order in which they were added. */
function createListeners<Value>() {
  const listeners = new Set<(value: Value) => void>();
  return {
    any: () => listeners.size > 0,
    add(listener: (value: Value) => void) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    call(value: Value) {
      for (const listener of [...listeners]) listener(value);
    },
  };
}
