import type { ServerResponse } from 'node:http';
import { type Clock, MINUTE } from './clock.ts';
import type { Tokens } from './tokens.ts';

export type PushData = Record<string, string>;

interface WaitingPush {
  userId: string;
  token: string;
  data: PushData;
  delivered?: () => void;
  until: number;
}

/** How long a push waits for a phone that is not listening. */
const PATIENCE = 10 * MINUTE;

/**
 * The push service between back ends and phones. It reaches the phones that a person is signed in on; the browser form
 * of the app listens for its push token's messages on an event stream.
 */
export class PushService {
  private listeners = new Map<string, Set<ServerResponse>>();
  private waiting: WaitingPush[] = [];

  constructor(
    private readonly clock: Clock,
    private readonly tokens: Tokens,
  ) {}

  /** Whether the person has a phone that takes pushes, listening right now or not. */
  reaches(userId: string) {
    return this.tokens.sessionsOf(userId).some(({ pushToken }) => pushToken);
  }

  /** `delivered` is called each time the push arrives on one of the phones. */
  send(userId: string, data: PushData, delivered?: () => void) {
    const now = this.clock.now();
    this.waiting = this.waiting.filter(({ until }) => until > now);
    for (const { pushToken: token } of this.tokens.sessionsOf(userId)) {
      if (!token) continue;
      const push = { userId, token, data, delivered, until: now + PATIENCE };
      const listeners = this.listeners.get(token);
      if (!listeners) this.waiting.push(push);
      else for (const listener of listeners) deliver(push, listener);
    }
  }

  /** Keeps the answer open and sends it each push for the token, those that waited first. */
  listen(token: string, response: ServerResponse) {
    response.writeHead(200, { 'content-type': 'text/event-stream', 'cache-control': 'no-store' });
    response.write(': listening\n\n');
    const listeners = this.listeners.get(token) ?? new Set();
    this.listeners.set(token, listeners.add(response));
    response.on('close', () => {
      listeners.delete(response);
      if (listeners.size === 0) this.listeners.delete(token);
    });

    for (const push of this.waiting) {
      const stillTheirs = this.tokens.sessionsOf(push.userId).some(({ pushToken }) => pushToken === token);
      if (push.token === token && stillTheirs && push.until > this.clock.now()) deliver(push, response);
    }
    this.waiting = this.waiting.filter((push) => push.token !== token);
  }

  reset() {
    this.waiting = [];
  }
}

function deliver({ data, delivered }: WaitingPush, listener: ServerResponse) {
  listener.write(`data: ${JSON.stringify(data)}\n\n`);
  delivered?.();
}
