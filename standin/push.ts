import type { ServerResponse } from 'node:http';
import { type Clock, MINUTE } from './clock.ts';

export type PushData = Record<string, string>;

/** How long a push waits for a phone that is not listening. */
const PATIENCE = 10 * MINUTE;

/**
 * The push service between back ends and phones. A phone is known by its push token, which belongs to one person at a
 * time; the browser form of the app listens for its token's pushes on an event stream.
 */
export class PushService {
  #owners = new Map<string, string>();
  #listeners = new Map<string, Set<ServerResponse>>();
  #waiting: { token: string; data: PushData; until: number }[] = [];

  constructor(private readonly clock: Clock) {}

  register(userId: string, token: string) {
    if (this.#owners.get(token) !== userId) this.#forget(token);
    this.#owners.set(token, userId);
  }

  /** Only the owner can take a phone off; anybody else's call changes nothing. */
  unregister(userId: string, token: string) {
    if (this.#owners.get(token) === userId) this.#forget(token);
  }

  send(userId: string, data: PushData) {
    for (const [token, owner] of this.#owners) {
      if (owner !== userId) continue;
      const listeners = this.#listeners.get(token);
      if (listeners) for (const listener of listeners) write(listener, data);
      else this.#waiting.push({ token, data, until: this.clock.now() + PATIENCE });
    }
  }

  /** Keeps the answer open and sends it each push for the token, the ones that waited first. */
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
      if (push.token === token && push.until > this.clock.now()) write(response, push.data);
    }
    this.#waiting = this.#waiting.filter((push) => push.token !== token);
  }

  reset() {
    this.#owners.clear();
    this.#waiting = [];
  }

  #forget(token: string) {
    this.#owners.delete(token);
    this.#waiting = this.#waiting.filter((push) => push.token !== token);
  }
}

const write = (listener: ServerResponse, data: PushData) => listener.write(`data: ${JSON.stringify(data)}\n\n`);
