import { growingPauses } from '#/base/wait';

const CONNECT_LIMIT_MS = 10000;
const LONGEST_PAUSE_MS = 15000;
const OUTBOX_MAX = 200;
/** In characters per millisecond. A socket takes a photo at once, and a slow line then carries it for minutes. */
const SLOWEST_LINE_CHARS_PER_MS = 20;
/** In characters. The relay closes the connection at a larger frame, and would do so at each repetition. */
const LARGEST_CIPHERTEXT_CHARS = 1_000_000;
/**
 * In characters, of all that leaves through one connection. A phone's socket holds 16 MB that the line has not carried yet:
 * at more it drops what is sent, and ends without a word of what has arrived.
 */
const MOST_WRITTEN_CHARS = 15_000_000;
/** A connection that this side closes ends with one of these codes when the other side has taken everything. */
const isClean = (code?: number) => code === 1000 || code === 1005;
export const REVOKED_CLOSE_CODE = 4003;
export const PENDING_CLOSE_CODE = 4005;
export const PENDING_RETRY_MS = 5000;

export type RelayStatus = 'connecting' | 'online' | 'offline';

/** `ciphertext` and `ts` are as the relay sent them; `src` is the account that it vouches for. */
export type RelayFrame =
  { kind: 'message'; id: string; ciphertext: string; ts: unknown; src?: string } | { kind: 'expired'; id: string };

export interface RelaySendOptions {
  /** The message's own id, the same in each of its frames. */
  id?: string;
  notify?: boolean;
  toDevice?: string;
  gid?: string;
  callKind?: 'call' | 'cancel';
  cid?: string;
}

interface SendFrame extends RelaySendOptions {
  type: 'send';
  to: string;
  ciphertext: string;
}

/** How this install names itself to the relay, once it has an id. */
export class RelayDevice {
  id = '';
  primary = false;

  /** Whether anything changed, so that the next connection would say something else. */
  set(id: string, primary: boolean): boolean {
    if (!id || (id === this.id && primary === this.primary)) return false;
    this.id = id;
    this.primary = primary;
    return true;
  }
}

interface RelayOptions {
  url: string;
  session: string;
  device: RelayDevice;
  /**
   * What left this many milliseconds before the relay was heard has arrived there: the connection has carried later
   * news since.
   */
  travelTime?: number;
  onStatus(status: RelayStatus): void;
  onFrame(frame: RelayFrame): void;
  /** The relay has everything that left between these two times. */
  onTaken(from: number, until: number): void;
  onRevoked(): void;
}

/** The one connection over which encrypted frames leave and arrive. It comes back by itself until the app closes it. */
export class RelayClient {
  private socket: WebSocket | undefined;
  private openedAt = 0;
  /** How much has left since then, in characters. */
  private written = 0;
  /** The connection has carried much and makes way for the next one, with which a file goes on. */
  isRenewing = false;
  /** Frames that a slow line may still be carrying. */
  private onTheirWay: { leftAt: number; carriedBy: number }[] = [];
  /** The frames that wait for a connection, oldest first, and until when each is of use. */
  private outbox: { frame: SendFrame; until: number }[] = [];
  private connectTimer: ReturnType<typeof setTimeout> | undefined;
  private reconnectTimer: ReturnType<typeof setTimeout> | undefined;
  private closedByUs = false;
  private signedOut = false;
  private readonly pauses = growingPauses(1000, LONGEST_PAUSE_MS);

  constructor(private readonly options: RelayOptions) {}

  connect() {
    this.options.onStatus('connecting');
    this.retireSocket();
    clearTimeout(this.reconnectTimer);

    const socket = new WebSocket(this.address());
    this.socket = socket;
    this.connectTimer = setTimeout(() => this.end(socket), CONNECT_LIMIT_MS);

    // Only the current socket counts: a late event of a replaced one must change nothing.
    socket.onopen = () => {
      // A phone opens a socket even if it was closed on the way, and the relay would go on taking it for this device.
      if (this.socket !== socket) return socket.close();
      clearTimeout(this.connectTimer);
      this.pauses.reset();
      this.openedAt = Date.now();
      this.written = 0;
      this.isRenewing = false;
      this.onTheirWay = [];
      this.flushOutbox();
      this.options.onStatus('online');
    };
    socket.onmessage = ({ data }) => {
      if (this.socket !== socket) return;
      const now = Date.now();
      this.onTheirWay = this.onTheirWay.filter(({ carriedBy }) => carriedBy > now);
      const carriedUntil = (this.onTheirWay[0]?.leftAt ?? now) - 1;
      this.options.onTaken(this.openedAt, Math.min(carriedUntil, now - (this.options.travelTime ?? 5000)));
      const frame = readFrame(data);
      if (frame) this.options.onFrame(frame);
    };
    socket.onerror = () => socket.close();
    socket.onclose = ({ code }) => this.end(socket, code);
  }

  /** Also after a revocation; not while the app itself keeps the connection closed. */
  reconnectNow() {
    if (this.closedByUs && !this.signedOut) return;
    this.resume();
  }

  /** Brings the next attempt forward: its timer stands still in the background. */
  hurry() {
    const isComing = this.isOpen() || this.socket?.readyState === WebSocket.CONNECTING;
    if (!this.closedByUs && !isComing) this.connect();
  }

  /**
   * Gives whether the frame left now. Otherwise it waits for a connection, with `life` for so many milliseconds at most:
   * 0 means now or never. Fails when the frame is too large.
   */
  send(to: string, ciphertext: string, options: RelaySendOptions & { life?: number } = {}): boolean {
    if (ciphertext.length > LARGEST_CIPHERTEXT_CHARS) throw new Error('[relay] the message is too large');
    const { id, notify, toDevice, gid, callKind, cid, life = Number.POSITIVE_INFINITY } = options;
    const frame: SendFrame = {
      type: 'send',
      to,
      ciphertext,
      id: id || undefined,
      notify: notify || undefined,
      toDevice: toDevice || undefined,
      gid: gid || undefined,
      ...(callKind && cid && { callKind, cid }),
    };
    if (this.write(frame)) return true;
    if (life > 0) this.outbox = [...this.outbox, { frame, until: Date.now() + life }].slice(-OUTBOX_MAX);
    return false;
  }

  /** Ends the connection once it has carried everything, which confirms that, and opens another one. */
  renewWhenCarried() {
    if (!this.socket || !this.isOpen()) return;
    this.isRenewing = true;
    this.options.onStatus('connecting');
    this.closeProperly(this.socket);
  }

  /** When everything that left will have arrived, even on a slow line. */
  get carriedBy() {
    return this.onTheirWay.at(-1)?.carriedBy ?? 0;
  }

  /** Not kept while offline: the relay offers again what was not acknowledged. */
  recv(id: string) {
    this.write({ type: 'recv', id });
  }

  pause() {
    this.close();
  }

  resume() {
    this.closedByUs = false;
    this.signedOut = false;
    if (this.isOpen()) return;
    this.pauses.reset();
    this.connect();
  }

  close() {
    this.closedByUs = true;
    this.signedOut = false;
    this.isRenewing = false;
    clearTimeout(this.reconnectTimer);
    if (this.socket) this.end(this.socket);
  }

  /** Does not wait for the close event, which phones leave out for a socket that was never open. */
  private end(socket: WebSocket, code?: number) {
    if (this.socket !== socket) return;
    this.retireSocket();
    this.isRenewing &&= isClean(code);
    this.options.onStatus('offline');
    if (code === REVOKED_CLOSE_CODE) {
      this.closedByUs = true;
      this.signedOut = true;
      this.options.onRevoked();
    } else if (this.isRenewing) {
      this.connect();
    } else if (!this.closedByUs) {
      this.reconnectAfter(code === PENDING_CLOSE_CODE ? PENDING_RETRY_MS : this.pauses.next());
    }
  }

  private isOpen() {
    return this.socket?.readyState === WebSocket.OPEN;
  }

  private address() {
    const { url, session, device } = this.options;
    const address = `${url}/relay?token=${session}`;
    if (!device.id) return address;
    return `${address}&device=${encodeURIComponent(device.id)}${device.primary ? '&primary=1' : ''}`;
  }

  private retireSocket() {
    clearTimeout(this.connectTimer);
    const socket = this.socket;
    this.socket = undefined;
    if (socket?.readyState === WebSocket.OPEN) this.closeProperly(socket);
    else socket?.close();
  }

  /** The way in which an open socket ends tells whether the relay has everything. */
  private closeProperly(socket: WebSocket) {
    const [openedAt, closedAt] = [this.openedAt, Date.now()];
    socket.onclose = ({ code }) => {
      if (isClean(code)) this.options.onTaken(openedAt, closedAt);
      this.end(socket, code);
    };
    socket.close();
  }

  private reconnectAfter(pause: number) {
    this.reconnectTimer = setTimeout(() => this.connect(), pause);
  }

  private write(frame: SendFrame | { type: 'recv'; id: string }): boolean {
    if (!this.isOpen()) return false;
    try {
      const text = JSON.stringify(frame);
      if (this.written + text.length > MOST_WRITTEN_CHARS) {
        this.renewWhenCarried();
        return false;
      }
      this.written += text.length;
      this.socket?.send(text);
      const leftAt = Date.now();
      this.onTheirWay.push({
        leftAt,
        carriedBy: Math.max(this.carriedBy, leftAt) + text.length / SLOWEST_LINE_CHARS_PER_MS,
      });
      return true;
    } catch {
      return false;
    }
  }

  private flushOutbox() {
    for (let [next] = this.outbox; next; [next] = this.outbox) {
      if (next.until > Date.now() && !this.write(next.frame)) return;
      this.outbox.shift();
    }
  }
}

function readFrame(data: unknown): RelayFrame | undefined {
  try {
    const { type, id, ciphertext, ts, src } = JSON.parse(String(data));
    if (typeof id !== 'string') return undefined;
    if (type === 'expired') return { kind: 'expired', id };
    if (type !== 'message') return undefined;
    return { kind: 'message', id, ciphertext, ts, ...(typeof src === 'string' && { src }) };
  } catch {
    return undefined;
  }
}
