import type { Install } from './install';

/** The other end of a session: one device of a user, or the user's account. */
export interface PeerAddress {
  /** The key under which the session is stored. */
  key: string;
  /** The names of the two ends; the smaller one sends on the first chain. */
  own: string;
  peer: string;
}

const SEPARATOR = '\u0000';

const addressKey = (user: string, device?: string) => (device ? user + SEPARATOR + device : user);

/** The device that an address of this user leads to; none where it leads to the user as a whole. */
export const deviceIn = (key: string, user: string): string | undefined => key.slice(user.length + 1) || undefined;

export const isAddressOf = (key: string, user: string) => key === user || key.startsWith(user + SEPARATOR);

export const addressOf = (install: Install, user: string, device?: string): PeerAddress => ({
  key: addressKey(user, device),
  own: device ? install.deviceId : install.userId,
  peer: device ?? user,
});
