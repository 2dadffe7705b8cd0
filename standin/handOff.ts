import { randomBytes } from 'node:crypto';
import { type Clock, MINUTE } from './clock.ts';
import { refuse } from './http.ts';

const LIFE = 2 * MINUTE;

/** The short-lived tokens with which a person enters another back end: good once, for the one target they name. */
export class HandOff {
  private minted = new Map<string, { userId: string; targetApp: string; until: number }>();

  constructor(private readonly clock: Clock) {}

  mint(userId: string, targetApp: string): string {
    const token = randomBytes(24).toString('base64url');
    this.minted.set(token, { userId, targetApp, until: this.clock.now() + LIFE });
    return token;
  }

  /** The user id behind a token. A token that was shown to the wrong back end is spent, too. */
  redeem(token: unknown, targetApp: string): string {
    const found = typeof token === 'string' ? this.minted.get(token) : undefined;
    this.minted.delete(String(token));
    if (found?.targetApp !== targetApp || found.until <= this.clock.now()) {
      return refuse(401, 'HANDOFF_INVALID', 'This sign-in link has expired.');
    }
    return found.userId;
  }

  reset() {
    this.minted.clear();
  }
}
