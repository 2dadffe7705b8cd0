import { randomUUID } from 'node:crypto';
import type { IncomingMessage } from 'node:http';
import type { Duplex } from 'node:stream';
import { type WebSocket, WebSocketServer } from 'ws';
import { DAY } from '../clock.ts';
import type { World } from '../world.ts';
import type { Account, Accounts } from './accounts.ts';
import { createNetworkFaults, type NetworkFaults } from './networkFaults.ts';

const REVOKED = 4003;
const PENDING = 4005;
const RESTARTING = 1012;

const LIFE = 30 * DAY;
/** Room for a chunk of a file, encrypted and written as hexadecimal text. */
const LARGEST_FRAME = 1024 * 1024;

/** How many frames tests can look back on. */
const KEPT_FRAMES = 500;

/** A frame on its way, as the relay knows it: it never sees more than this. */
export interface Frame {
  /** The relay's own, another for each frame. */
  id: string;
  src: string;
  to: string;
  /** Without one, the frame is for the first device. */
  toDevice?: string;
  ciphertext: string;
  ts: number;
  /** Offered at least once. */
  seen: boolean;
}

interface Connection {
  account: Account;
  deviceId: string | null;
  primary: boolean;
  socket: WebSocket;
  isLost?: boolean;
}

interface Registry {
  isRevoked(deviceId: string): boolean;
  isRegistered(userId: string, deviceId: string): boolean;
  noteUse(userId: string, deviceId: string): void;
}

const text = (value: unknown) => (typeof value === 'string' && value !== '' ? value : undefined);

export function createRelay(world: World, accounts: Accounts, registry: Registry) {
  const server = new WebSocketServer({ noServer: true, maxPayload: LARGEST_FRAME });
  const connections = new Set<Connection>();
  let waiting: Frame[] = [];
  let passed: Frame[] = [];
  let notified = new Set<string>();
  let faults = createNetworkFaults();

  const reaches = ({ account, deviceId, primary }: Connection, frame: Frame) =>
    frame.to === account.userId && (frame.toDevice === undefined ? primary : frame.toDevice === deviceId);

  function say(connection: Connection, frame: object) {
    connection.socket.send(JSON.stringify(frame));
  }

  function offer(connection: Connection, frame: Frame) {
    const { id, ciphertext, ts, src } = frame;
    frame.seen = true;
    faults.carry(() => {
      if (!connections.has(connection)) return;
      say(connection, { type: 'message', id, ciphertext, ts, src });
      if (faults.cuts()) leave(connection, RESTARTING);
    });
  }

  function leave(connection: Connection, code: number) {
    connections.delete(connection);
    connection.socket.close(code);
  }

  /** Frames are lost in both directions, and the client does not notice. */
  function lose(connection: Connection, forMs?: number) {
    connections.delete(connection);
    connection.isLost = true;
    connection.socket.pause();
    // Nor does it answer when the client closes: what was read already may hold that, too.
    connection.socket.close = () => {};
    if (forMs !== undefined) setTimeout(() => connection.socket.terminate(), forMs);
  }

  function take(account: Account, message: Record<string, unknown>) {
    const to = text(message.to);
    const ciphertext = text(message.ciphertext);
    if (!to || !ciphertext || accounts.of(to).blocked.has(account.userId)) return;
    const frame: Frame = {
      id: randomUUID(),
      src: account.userId,
      to,
      toDevice: text(message.toDevice),
      ciphertext,
      ts: world.clock.now(),
      seen: false,
    };
    waiting.push(frame);
    passed = [...passed.slice(1 - KEPT_FRAMES), frame];
    const receivers = [...connections].filter((connection) => reaches(connection, frame));
    for (const connection of receivers) offer(connection, frame);
    if (receivers.length === 0) notify(frame, message);
  }

  /** Wakes a phone that is not connected: once for a message, however many frames it takes. */
  function notify({ src, to }: Frame, { id, notify, gid, callKind, cid }: Record<string, unknown>) {
    const thread_id = text(gid) ?? src;
    const call_id = text(cid);
    if (call_id && callKind === 'call') world.push(to, { event_type: 'messages.incoming_call', call_id, thread_id });
    else if (call_id && callKind === 'cancel') world.push(to, { event_type: 'messages.call_cancel', call_id });
    else if (notify === true && !notified.has(`${to} ${id}`)) {
      notified.add(`${to} ${id}`);
      world.push(to, { event_type: 'messages.new_message', thread_id });
    }
  }

  function hear(connection: Connection, data: string) {
    const message = parse(data);
    if (connection.isLost) return;
    if (message?.type === 'send' && faults.dies()) return lose(connection, faults.dyingMs);
    if (message?.type === 'send') take(connection.account, message);
    if (message?.type === 'recv') {
      waiting = waiting.filter((frame) => !(frame.id === message.id && reaches(connection, frame)));
    }
  }

  function welcome(connection: Connection) {
    const { account, deviceId, socket } = connection;
    socket.on('error', () => socket.terminate());
    socket.on('close', () => connections.delete(connection));
    // Frames that arrive while the connection closes count, too.
    socket.on('message', (data) => hear(connection, String(data)));

    if (deviceId && registry.isRevoked(deviceId)) return socket.close(REVOKED);
    if (deviceId && !connection.primary && !registry.isRegistered(account.userId, deviceId))
      return socket.close(PENDING);
    connections.add(connection);
    if (deviceId) registry.noteUse(account.userId, deviceId);
    for (const frame of waiting) if (reaches(connection, frame)) offer(connection, frame);
  }

  return {
    upgrade(request: IncomingMessage, stream: Duplex, head: Buffer): boolean {
      const { pathname, searchParams } = new URL(request.url ?? '/', 'http://localhost');
      const account = accounts.bySession(searchParams.get('token'));
      if (!pathname.endsWith('/relay') || !account) return false;
      server.handleUpgrade(request, stream, head, (socket) => {
        welcome({
          account,
          deviceId: searchParams.get('device'),
          primary: searchParams.get('primary') === '1',
          socket,
        });
      });
      return true;
    },

    /** Ends the connections of a device that may no longer act for its account. */
    revoke(userId: string, deviceId: string) {
      for (const connection of connections) {
        if (connection.account.userId === userId && connection.deviceId === deviceId) leave(connection, REVOKED);
      }
    },

    /** A device that was once offered a frame is told when it expires, if need be on its next connection. */
    tick() {
      const due = world.clock.now() - LIFE;
      waiting = waiting.filter((frame) => {
        if (frame.ts > due) return true;
        const receivers = [...connections].filter((connection) => reaches(connection, frame));
        for (const connection of receivers) say(connection, { type: 'expired', id: frame.id });
        return frame.seen && receivers.length === 0;
      });
    },

    frames: () => passed,
    waiting: () => waiting,

    setFaults(next: NetworkFaults) {
      faults = createNetworkFaults(next);
    },

    /** Every present connection dies. Its clients take it for alive, some for ever. */
    loseAll(forMs?: number) {
      for (const connection of connections) lose(connection, forMs);
    },

    /** Ends every connection, as a server does that restarts. */
    disconnectAll() {
      for (const connection of connections) leave(connection, RESTARTING);
    },

    reset() {
      for (const connection of connections) leave(connection, RESTARTING);
      waiting = [];
      passed = [];
      notified = new Set();
      faults = createNetworkFaults();
    },

    close() {
      for (const socket of server.clients) socket.terminate();
      server.close();
    },
  };
}

function parse(data: string): Record<string, unknown> | undefined {
  try {
    return JSON.parse(data);
  } catch {
    return undefined;
  }
}
