import type { CryptoManager } from '../cryptoManager';
import { unpackBundle } from '../handshake';
import type { TrustPin } from './records';
import {
  anchorOf,
  certifies,
  type DeviceEntry,
  fetchRegistry,
  isAnchor,
  peerList,
  readIdentityKey,
  vouches,
} from './registry';
import { isRouteOf } from './routes';

/** The peer's device list is needed and cannot be had: what is written to the peer waits. */
export const ERR_PEER_LIST_UNREADABLE = '[crypto] contact device list empty or unreadable: held';
export const isPeerListUnreadableError = (error: unknown) =>
  error instanceof Error && error.message === ERR_PEER_LIST_UNREADABLE;

const keptKeys = 8;

/** A first-device key that claims to be a peer's, and whether it stands in the peer's registry. */
export interface Candidate {
  key: string;
  entry: boolean;
}

function withoutKey(keys: string[] | undefined, key: string) {
  const left = keys?.filter((other) => other !== key);
  return left?.length ? left : undefined;
}

/** The signing keys of the sessions held with a peer. */
export function sessionsWith(m: CryptoManager, peer: string) {
  const routes = [...m.sessions].filter(([route]) => isRouteOf(route, peer));
  return { keys: routes.map(([, { s }]) => s.peerIdSignPub), accountKey: m.sessions.get(peer)?.s.peerIdSignPub };
}

export const hadEntry = (m: CryptoManager, peer: string) => m.pins.get(peer)?.entry === true;

function firstKey(m: CryptoManager, peer: string, candidate?: Candidate, list: DeviceEntry[] = []) {
  const seen = m.anchorSeen.get(peer);
  if (seen) return seen;
  const { keys, accountKey } = sessionsWith(m, peer);
  if (!candidate || keys.length === 0) return candidate?.key;
  const vouched = list.some((entry) => keys.includes(entry.idSign) && certifies(m, candidate.key, entry));
  if (keys.includes(candidate.key) || (candidate.entry && vouched)) return candidate.key;
  return accountKey ?? keys[0];
}

/** The first key seen of a peer is trusted, unless sessions from before there were pins say otherwise. */
export function pinFor(m: CryptoManager, peer: string, candidate?: Candidate, list?: DeviceEntry[]) {
  const held = m.pins.get(peer);
  if (held) return held;
  const key = firstKey(m, peer, candidate, list);
  if (!key) return undefined;
  const pin: TrustPin = { key, entry: candidate?.entry === true && candidate.key === key };
  m.pins.set(peer, pin);
  m.keepPins();
  return pin;
}

/** Moves the pin to another key. The user is told, unless that was done before. */
export function followKey(
  m: CryptoManager,
  peer: string,
  candidate: Candidate,
  list: DeviceEntry[] = [],
  context?: object,
) {
  if (peer === m.myUserId) return;
  const pin = pinFor(m, peer, candidate, list);
  if (!pin) return;
  const { told } = pin;
  delete pin.told;
  const isSameKey = candidate.key === pin.key;
  // An account bundle never overrules the registry.
  if (isSameKey || (pin.entry && !candidate.entry)) {
    const confirmed = isSameKey && candidate.entry && !pin.entry;
    if (confirmed) pin.entry = true;
    if (confirmed || told !== undefined) m.keepPins();
    return;
  }

  pin.key = candidate.key;
  pin.entry ||= candidate.entry;
  delete pin.dh;
  pin.unlisted = withoutKey(pin.unlisted, pin.key);
  const vouched = (key: string) =>
    key === pin.key || list.some((entry) => entry.idSign === key && certifies(m, pin.key, entry));
  const left = [...new Set(sessionsWith(m, peer).keys)].filter((key) => !vouched(key) && !pin.unlisted?.includes(key));
  pin.stale = left.length > 0 ? left.slice(-keptKeys) : undefined;
  m.keepPins();
  m.reportRateLimited('peer_identity_changed', 'peer');
  if (told !== pin.key) m.tellIdentityChanged(peer, context);
}

/** Remembers which two keys belong together, so that nobody can use a trusted signing key beside another one. */
export function noteDhKey(m: CryptoManager, peer: string, key: string, dh: string) {
  const pin = m.pins.get(peer);
  if (!pin || pin.unlisted?.includes(key) || pin.dh?.[key] === dh) return;
  pin.dh = { ...pin.dh, [key]: dh };
  m.keepPins();
}

function noteDevice(m: CryptoManager, peer: string, device: DeviceEntry) {
  if (m.pins.get(peer)?.dh?.[device.idSign]) return;
  try {
    noteDhKey(m, peer, device.idSign, unpackBundle(device).idDhPub);
  } catch {
    // Its keys do not belong together. Nothing is sent to such a device.
  }
}

export const followAccountKey = (m: CryptoManager, peer: string, key: string, context?: object) =>
  followKey(m, peer, { key, entry: false }, undefined, context);

/**
 * Holds the key of a handshake against the sender's pin. Gives the key when the pinned one does not vouch for it and
 * nobody was told so yet.
 */
export function checkSender(
  m: CryptoManager,
  peer: string,
  key: string,
  list: DeviceEntry[] | null,
  context?: object,
): string | undefined {
  const entries = list ?? [];
  const anchors = entries.filter(isAnchor);
  const own = entries.filter((entry) => entry.idSign === key);
  const isAccountOnly = list?.length === 0;
  if (!m.pins.has(peer)) {
    const anchor = anchors.find(({ idSign }) => own.some((entry) => vouches(m, idSign, entry)));
    const candidate = anchor ? { key: anchor.idSign, entry: true } : isAccountOnly ? { key, entry: false } : undefined;
    pinFor(m, peer, candidate, entries);
  }
  const pin = m.pins.get(peer);
  if (!pin) return undefined;

  const anchor = anchorOf(entries, pin.key);
  if (anchor) followKey(m, peer, { key: anchor.idSign, entry: true }, entries, context);
  else if (isAccountOnly && !pin.entry) followKey(m, peer, { key, entry: false }, entries, context);

  const isVouched = key === pin.key || own.some((entry) => certifies(m, pin.key, entry));
  return isVouched || pin.unlisted?.includes(key) ? undefined : key;
}

/** The caller stores the pins, after the sessions. */
export function noteUnlisted(m: CryptoManager, peer: string, key: string, context?: object) {
  const pin = m.pins.get(peer);
  if (!pin || pin.unlisted?.includes(key)) return;
  pin.unlisted = [...(pin.unlisted ?? []), key].slice(-keptKeys);
  pin.stale = withoutKey(pin.stale, key);
  m.reportRateLimited('peer_unlisted_device', 'peer');
  m.tellIdentityChanged(peer, context);
}

export type ContactRoute = { devices: DeviceEntry[]; account?: undefined } | { account: true; devices?: undefined };

/** Where a message to a peer goes: to each device that the peer's anchor vouches for, or to the account as a whole. */
export async function contactRoute(m: CryptoManager, peer: string, context?: object): Promise<ContactRoute> {
  const list = await peerList(m, peer);
  const anchor = list && anchorOf(list, m.pins.get(peer)?.key);
  if (anchor) {
    followKey(m, peer, { key: anchor.idSign, entry: true }, list, context);
    const devices = list.filter((entry) => entry === anchor || certifies(m, anchor.idSign, entry));
    for (const device of devices) noteDevice(m, peer, device);
    return { devices };
  }
  if (list) m.reportRateLimited(list.length > 0 ? 'device_registry_no_anchor' : 'device_registry_empty', 'peer');
  if (!hadEntry(m, peer)) return { account: true };
  m.reportRateLimited('peer_list_unreadable', 'peer');
  throw new Error(ERR_PEER_LIST_UNREADABLE);
}

export async function ensurePeersHeld(m: CryptoManager, peers: string[], context?: object) {
  const others = peers.filter((peer) => peer !== m.myUserId);
  const results = await Promise.allSettled(others.map((peer) => contactRoute(m, peer, context)));
  const held = results.find((result) => result.status === 'rejected' && isPeerListUnreadableError(result.reason));
  if (held) throw new Error(ERR_PEER_LIST_UNREADABLE);
}

const accountKeyOf = async (m: CryptoManager, user: string) =>
  readIdentityKey((await m.rest.fetchKeys(m.sessionToken, user)).identityKey).idSign;

/** The peer's first-device key as the back end has it now; null when it has none to give. */
export async function peerFirstKey(m: CryptoManager, peer: string) {
  const devs = await fetchRegistry(m, peer).catch(() => []);
  const anchor = anchorOf(devs, m.pins.get(peer)?.key);
  if (anchor) return { key: anchor.idSign, entry: true, devs };
  const key = await accountKeyOf(m, peer).catch(() => null);
  return key ? { key, entry: false } : null;
}

export async function anchorIdSignPub(m: CryptoManager, user: string): Promise<string | null> {
  const anchor = (await fetchRegistry(m, user).catch(() => [])).find(isAnchor);
  return anchor?.idSign ?? accountKeyOf(m, user).catch(() => null);
}

/** Whether this is the key that the user compared; then there is nothing left to tell of it. */
export function storedKeyIs(m: CryptoManager, peer: string, key: string): boolean {
  const pin = m.pins.get(peer);
  if (!key || pin?.key !== key) return false;
  if (pin.told !== undefined) {
    delete pin.told;
    m.keepPins();
  }
  return true;
}

/** Peers whose key changed under an earlier version that did not tell. */
export const legacyChanges = (m: CryptoManager) => [...m.pins].filter(([, pin]) => pin.next).map(([peer]) => peer);

export async function settleLegacyChanges(m: CryptoManager, told: string[]) {
  const pending = legacyChanges(m);
  for (const peer of pending) {
    const pin = m.pins.get(peer);
    if (told.includes(peer) && pin?.next) pin.told = pin.next.key;
    delete pin?.next;
  }
  if (pending.length > 0) await m.persistPins();
}
