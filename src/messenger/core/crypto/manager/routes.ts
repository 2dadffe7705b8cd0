import type { CryptoManager } from '../cryptoManager';

/** A user as a whole, or one device of a user. */
export interface Route {
  /** Under which the manager keeps what belongs to the route. */
  key: string;
  /** The names of the two ends; the smaller one sends on the first chain. */
  own: string;
  peer: string;
}

const separator = '\u0000';

export const routeKey = (user: string, device?: string) => (device ? user + separator + device : user);

export const isRouteOf = (key: string, user: string) => key === user || key.startsWith(user + separator);

export const routeTo = (m: CryptoManager, user: string, device?: string): Route => ({
  key: routeKey(user, device),
  own: device ? m.deviceId : m.myUserId,
  peer: device ?? user,
});
