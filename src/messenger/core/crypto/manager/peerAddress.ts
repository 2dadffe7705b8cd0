import type { Install } from './install';

/** Where a session leads: to a user as a whole, or to one device of a user. */
export interface PeerAddress {
  /** Under which everything is kept that belongs to the address. */
  key: string;
  /** The names of the two ends; the smaller one sends on the first chain. */
  own: string;
  peer: string;
}

const separator = '\u0000';

const addressKey = (user: string, device?: string) => (device ? user + separator + device : user);

/** The device that an address of this user leads to; none where it leads to the user as a whole. */
export const deviceIn = (key: string, user: string): string | undefined => key.slice(user.length + 1) || undefined;

export const isAddressOf = (key: string, user: string) => key === user || key.startsWith(user + separator);

export const addressOf = (install: Install, user: string, device?: string): PeerAddress => ({
  key: addressKey(user, device),
  own: device ? install.deviceId : install.userId,
  peer: device ?? user,
});
