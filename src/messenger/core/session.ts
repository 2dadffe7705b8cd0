import { type DroppedFrame, Outbox } from './outbox';
import type { RecordStore } from './recordStore';
import { RelayClient, RelayDevice, type RelayFrame, type RelaySendOptions, type RelayStatus } from './relay';
import type { MessengerSession, Rest } from './rest';

export interface MessengerAuthState {
  status: RelayStatus;
  session: MessengerSession | null;
  authState: 'loading' | 'authed' | 'signedout';
}

interface MessengerAuthOptions {
  rest: Rest;
  records: RecordStore;
  /** The address of the back end; its relay has the same one. */
  url: string;
}

export type MessengerAuth = ReturnType<typeof createMessengerAuth>;

/**
 * The messenger's own sign-in. It turns the token that the main app hands over into a session, once, and holds the
 * relay connection of that session. Nothing of it is stored: the next start of the messenger signs in anew.
 */
export function createMessengerAuth({ rest, records, url }: MessengerAuthOptions) {
  let state: MessengerAuthState = { status: 'connecting', session: null, authState: 'loading' };
  let device = new RelayDevice();
  let outbox: Outbox | undefined;
  let relay: RelayClient | undefined;
  let signedIn = false;
  let closed = false;
  let run = 0;

  const changes = createListeners<void>();
  const incoming = createListeners<RelayFrame>();
  /** The relay offers what waited there as soon as it is connected, often before the chats are ready to listen. */
  let early: RelayFrame[] = [];
  const revoked = createListeners<void>();
  const dropped = createListeners<DroppedFrame>();

  function set(change: Partial<MessengerAuthState>) {
    state = { ...state, ...change };
    changes.call();
  }

  function onStatus(status: RelayStatus) {
    // A new connection is offered everything again.
    if (status === 'connecting') early = [];
    set({ status });
  }

  function onFrame(frame: RelayFrame) {
    if (incoming.any()) incoming.call(frame);
    else early.push(frame);
  }

  async function openRelay({ session, userId }: MessengerSession) {
    records.setStorageAccount(userId);
    const waiting = new Outbox({ records, userId, onDropped: dropped.call });
    const [deviceId] = await Promise.all([
      records.loadPlain<string>(`crypto.deviceId.${userId}`).catch(() => null),
      waiting.load(),
    ]);
    if (closed) return;
    device = new RelayDevice();
    if (deviceId) device.set(deviceId, true);
    outbox = waiting;
    relay?.close();
    relay = new RelayClient({
      url: url.replace(/^http/, 'ws'),
      session,
      device,
      outbox,
      onStatus,
      onFrame,
      onRevoked: revoked.call,
    });
    relay.connect();
  }

  const actions = {
    async signInWithHandoff(token: string) {
      const session = await rest.redeemHandoff(token);
      await openRelay(session);
      set({ session, authState: 'authed' });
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

    relaySend(to: string, ciphertext: string, options?: RelaySendOptions) {
      relay?.send(to, ciphertext, options);
    },

    relayRecv(id: string) {
      relay?.recv(id);
    },

    subscribeIncoming(listener: (frame: RelayFrame) => void) {
      const remove = incoming.add(listener);
      for (const frame of early.splice(0)) listener(frame);
      return remove;
    },

    subscribeRevoked: revoked.add,

    relaySetDevice(id: string, primary: boolean) {
      if (!device.set(id, primary) || !relay) return;
      relay.pause();
      relay.resume();
    },

    relayReconnectNow() {
      relay?.reconnectNow();
    },

    /** Tells of frames that waited for a connection so long that newer ones took their place. */
    subscribeDropped: dropped.add,

    /** Forgets the frames that wait: after a wipe nobody could read them. */
    async relayClear() {
      await outbox?.clear();
    },
  };

  return {
    get: () => state,
    subscribe: changes.add,
    actions,

    /** Signs in with the main app's token unless that has succeeded before. */
    async start(handoffToken: string | null) {
      if (signedIn) return;
      run += 1;
      const current = run;
      try {
        if (handoffToken) await actions.signInWithHandoff(handoffToken);
        if (current === run) signedIn = handoffToken !== null;
      } catch {
        // The landing page says all that can be said.
      }
      if (current === run && !signedIn) set({ authState: 'signedout' });
    },

    /** The connection rests while the app is in the background. */
    setActive(active: boolean) {
      if (!signedIn) return;
      if (active) relay?.resume();
      else relay?.pause();
    },

    close() {
      closed = true;
      relay?.close();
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
