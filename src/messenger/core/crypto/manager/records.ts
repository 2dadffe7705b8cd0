import type { ChainSession, HandshakeHeader } from '../handshake';

/** One session record for each route: a user as a whole, or one device of a user. */
export interface SessionRecord {
  s: ChainSession;
  /** A message of the peer has been opened on this route. */
  established: boolean;
  /** The handshake that made `s`; it goes with every message until the route is established. */
  outHeader?: HandshakeHeader;
  headerSent?: boolean;
  mints?: number;
  lastMintAt?: number;
  /** A message of the peer could not be opened: the next message may bring a new handshake. */
  remintRequested?: boolean;
  /** The session before `s`: messages may still be on their way under it, and the peer may still write with it. */
  prevS?: ChainSession;
  /** Marks of the messages that were opened last, to know them when they come again. */
  opened?: string[];
}

/** The trusted first-device key of a peer. */
export interface TrustPin {
  key: string;
  /** The key came from the peer's device registry, and not from its account bundle or a held session. */
  entry: boolean;
  /** The Diffie-Hellman keys of the peer's devices, by the signing key that each belongs to for good. */
  dh?: Record<string, string>;
  /** A key that the user has been told of: a move to it is no news. */
  told?: string;
  /** A change that an earlier version left to be told. */
  next?: { key: string };
  /** Keys that spoke for the peer without its pinned key vouching for them; reported once each. */
  unlisted?: string[];
  /** Keys of sessions that were held when the pin moved away from them. */
  stale?: string[];
}

export interface PreKeyPoolRecord {
  /** The lowest one-time key that may still be offered. */
  floor: number;
  /** This device's row in the registry was posted with its own keys. */
  deviceRow: boolean;
  /** The certificate it was posted with; a first device has none. */
  cert?: string;
}

export const recordNames = (userId: string) => ({
  sessKey: `crypto.sessions.${userId}`,
  schemaKey: `crypto.schema.${userId}`,
  deviceIdKey: `crypto.deviceId.${userId}`,
  poolsKey: `crypto.pools.${userId}`,
  multiDeviceKey: `crypto.multiDevice.${userId}`,
  anchorsKey: `crypto.anchors.${userId}`,
  pinsKey: `crypto.pins.${userId}`,
  ownFirstKeyName: `crypto.ownFirst.${userId}`,
  linkAskedName: `crypto.linkAsked.${userId}`,
});

/** Calls that come while the record is being written share the next writing, which then holds all their changes. */
export function sharedWrite(write: () => Promise<void>): () => Promise<void> {
  let last: Promise<unknown> = Promise.resolve();
  let next: Promise<void> | null = null;
  return () => {
    next ??= last.then(() => {
      next = null;
      return write();
    });
    last = next.catch(() => {});
    return next;
  };
}
