import type { ServerResponse } from 'node:http';
import { type Clock, MINUTE } from './clock.ts';
import type { Tokens } from './tokens.ts';

export type PushData = Record<string, string>;

/** How long a push waits for a phone that is not listening. */
const PATIENCE = 10 * MINUTE;

/**
 * The push service between back ends and phones. It reaches the phones that a person is signed in on; the browser form
 * of the app listens for its push token's messages on an event stream.
 */
export class PushService {
  #listeners = new Map<string, Set<ServerResponse>>();
  #waiting: { userId: string; token: string; data: PushData; until: number }[] = [];

  constructor(
    private readonly clock: Clock,
    private readonly tokens: Tokens,
  ) {}

  send(userId: string, data: PushData) {
    for (const { pushToken } of this.tokens.sessionsOf(userId)) {
      if (!pushToken) continue;
      const listeners = this.#listeners.get(pushToken);
      if (listeners) for (const listener of listeners) write(listener, data);
      else this.#waiting.push({ userId, token: pushToken, data, until: this.clock.now() + PATIENCE });
    }
  }

  /** Keeps the answer open and sends it each push for the token, those that waited first. */
  listen(token: string, response: ServerResponse) {
    response.writeHead(200, { 'content-type': 'text/event-stream', 'cache-control': 'no-store' });
    response.write(': listening\n\n');
    const listeners = this.#listeners.get(token) ?? new Set();
    this.#listeners.set(token, listeners.add(response));
    response.on('close', () => {
      listeners.delete(response);
      if (listeners.size === 0) this.#listeners.delete(token);
    });

    for (const push of this.#waiting) {
      const stillTheirs = this.tokens.sessionsOf(push.userId).some(({ pushToken }) => pushToken === token);
      if (push.token === token && stillTheirs && push.until > this.clock.now()) write(response, push.data);
    }
    this.#waiting = this.#waiting.filter((push) => push.token !== token);
  }

  reset() {
    this.#waiting = [];
  }
}

const write = (listener: ServerResponse, data: PushData) => listener.write(`data: ${JSON.stringify(data)}\n\n`);
