import { randomBytes } from 'node:crypto';
import { type Call, refuse } from '../http.ts';
import { shownPhoto } from '../people.ts';
import { DEMO_SIGN_INS } from '../seed.ts';
import type { World } from '../world.ts';

export interface Account {
  userId: string;
  /** The handle, without the at sign. */
  username?: string;
  findable: boolean;
  photoShown: boolean;
  shareCode?: string;
  blocked: Set<string>;
  /** The copy of the saved people, which only their owner can read. */
  backup?: Backup;
}

export interface Backup {
  ciphertext: string;
  wrapped_key: string | null;
  wrapped_key_recovery: string | null;
  salt: string;
  kdf_params: string;
  version: number;
}

/** Demo people who have picked their handle already; the others meet the picker. */
const WITH_HANDLES = ['marisol', 'noor', 'theo', 'ploy'];

/** Who has a messenger account, and the sessions in which they use it. */
export class Accounts {
  private accounts = new Map<string, Account>();
  private sessions = new Map<string, string>();

  constructor(private readonly world: World) {}

  reset() {
    this.accounts.clear();
    this.sessions.clear();
    for (const username of WITH_HANDLES) {
      const person = this.world.people.byUsername(username);
      if (person) this.of(person.id).username = username;
    }
  }

  /** The messenger account of a person, made on first use. Only the demo people can be found from the start. */
  of(userId: string): Account {
    const findable = DEMO_SIGN_INS.some(({ id }) => id === userId);
    const account = this.accounts.get(userId) ?? { userId, findable, photoShown: true, blocked: new Set() };
    this.accounts.set(userId, account);
    return account;
  }

  find(wanted: (account: Account) => boolean): Account | undefined {
    return [...this.accounts.values()].find(wanted);
  }

  openSession(userId: string): string {
    const token = randomBytes(24).toString('base64url');
    this.sessions.set(token, userId);
    return token;
  }

  bySession(token: string | null | undefined): Account | undefined {
    const userId = this.sessions.get(token ?? '');
    return userId === undefined ? undefined : this.of(userId);
  }

  /** The account that makes a call. */
  caller(call: Call): Account {
    const token = /^Bearer (.+)$/i.exec(call.headers.authorization ?? '')?.[1];
    return this.bySession(token) ?? refuse(401, 'UNAUTHORIZED', 'Please sign in.');
  }

  photoOf({ userId, photoShown }: Account): string | undefined {
    const person = this.world.people.byId(userId);
    return (photoShown && person && shownPhoto(person)) || undefined;
  }
}
