import { encrypt } from '../chains';
import type { CryptoManager } from '../cryptoManager';
import { type ChainSession, type PeerBundle, unpackBundle } from '../handshake';
import {
  contactRoute,
  ERR_PEER_LIST_UNREADABLE,
  followAccountKey,
  hadEntry,
  isPeerListUnreadableError,
  noteDhKey,
} from './pins';
import type { SessionRecord } from './records';
import { type DeviceEntry, selfDevices } from './registry';
import { isRouteOf, routeTo } from './routes';

export const ERR_CLAIM_REFUSED = '[crypto] device claim refused: key mismatch or unavailable';
export const isClaimRefusedError = (error: unknown) => error instanceof Error && error.message === ERR_CLAIM_REFUSED;

const maxMints = 6;
const remintPause = 5000;

/** One encrypted message on its way to one device, or to a user as a whole. */
export interface OutboundFrame {
  to: string;
  toDevice?: string;
  ciphertext: string;
}

/** The sessions of a route that can still be read, the one to write with first. */
export const readableSessions = (record?: SessionRecord): ChainSession[] =>
  record ? [record.s, ...(record.prevS ? [record.prevS] : [])] : [];

async function accountBundle(m: CryptoManager, user: string) {
  const bundle = unpackBundle(await m.rest.fetchKeys(m.sessionToken, user));
  followAccountKey(m, user, bundle.idSignPub);
  noteDhKey(m, user, bundle.idSignPub, bundle.idDhPub);
  return bundle;
}

/** Takes one of the device's one-time keys, and nothing when its keys are not those of its registry entry. */
export async function claimBoundBundle(m: CryptoManager, user: string, entry: DeviceEntry) {
  const claimed = await m.rest.claimDevicePreKey(m.sessionToken, user, entry.deviceId).catch(() => null);
  if (!claimed) return undefined;
  const { identityKey, signedPreKey } = entry;
  if (claimed.identityKey !== identityKey || claimed.signedPreKey !== signedPreKey) {
    m.reportRateLimited('claim_identity_mismatch', 'peer');
    return undefined;
  }
  return unpackBundle({ identityKey, signedPreKey, oneTimePreKey: claimed.oneTimePreKey });
}

export async function fetchOneDevice(m: CryptoManager, user: string, device: string) {
  const devices = user === m.myUserId ? await selfDevices(m) : await peerDevices(m, user);
  const entry = devices.find(({ deviceId }) => deviceId === device);
  return entry && claimBoundBundle(m, user, entry);
}

async function peerDevices(m: CryptoManager, user: string) {
  try {
    return (await contactRoute(m, user)).devices ?? [];
  } catch (error) {
    if (isPeerListUnreadableError(error)) return [];
    throw error;
  }
}

/** A bundle for a new handshake on a route that was used before. */
export const freshBundle = (m: CryptoManager, user: string, device?: string): Promise<PeerBundle | undefined> =>
  device ? fetchOneDevice(m, user, device) : accountBundle(m, user);

export function mayRemint(m: CryptoManager, { mints = 1, lastMintAt = 0 }: SessionRecord) {
  return mints < maxMints && m.clock.now() - lastMintAt >= remintPause;
}

/** The record as far as it can still be used: a device or a user that goes by other keys now needs a new session. */
function heldRecord(m: CryptoManager, user: string, entry?: DeviceEntry) {
  const { key } = routeTo(m, user, entry?.deviceId);
  const record = m.sessions.get(key);
  if (!record) return undefined;
  const held = record.s.peerIdSignPub;
  if (!entry && user !== m.myUserId && !m.pins.has(user)) followAccountKey(m, user, held);
  const expected = entry ? entry.idSign : (m.pins.get(user)?.key ?? held);
  if (held === expected) return record;
  m.sessions.delete(key);
  return undefined;
}

export async function sessionForRoute(m: CryptoManager, user: string, entry?: DeviceEntry): Promise<SessionRecord> {
  const { key, own, peer } = routeTo(m, user, entry?.deviceId);
  const work = `session ${key}`;
  const underWay = m.pending<SessionRecord>(work);
  if (underWay) return underWay;

  const record = heldRecord(m, user, entry);
  if (!record) {
    return m.once(work, async () => {
      const bundle = entry ? await claimBoundBundle(m, user, entry) : await accountBundle(m, user);
      // The peer may have begun while the keys were fetched; its handshake cannot be answered twice.
      const begun = heldRecord(m, user, entry);
      if (begun) return begun;
      if (!bundle) throw new Error(ERR_CLAIM_REFUSED);
      const { session, header } = m.engine.initiate(own, peer, bundle);
      const made = { s: session, outHeader: header, established: false, headerSent: false };
      const fresh = { ...made, mints: 1, lastMintAt: m.clock.now() };
      m.sessions.set(key, fresh);
      return fresh;
    });
  }
  if (record.established || !record.headerSent || !record.remintRequested || !mayRemint(m, record)) return record;
  return m.once(work, async () => {
    const bundle = await freshBundle(m, user, entry?.deviceId);
    const present = m.sessions.get(key) ?? record;
    if (!bundle || present !== record || record.established) return present;
    const { session, header } = m.engine.initiate(own, peer, bundle);
    Object.assign(record, {
      prevS: record.s,
      s: session,
      outHeader: header,
      headerSent: false,
      remintRequested: false,
      mints: (record.mints ?? 1) + 1,
      lastMintAt: m.clock.now(),
    });
    return record;
  });
}

/** Done in one step, so that no two messages ever share a key. */
export function encOne(m: CryptoManager, record: SessionRecord, device: string | undefined, text: string): string {
  const header = record.established ? undefined : record.outHeader;
  const message = encrypt(record.s, m.myUserId, text, header, m.engine.cipher);
  if (!record.established) record.headerSent = true;
  return JSON.stringify({
    ...message,
    ...(device && { fromDevice: m.deviceId }),
    ...(m.deviceId && { srcDevice: m.deviceId }),
  });
}

/** One frame for each device; those that give out no keys are left out. */
async function encryptToDevices(m: CryptoManager, to: string, devices: DeviceEntry[], text: string) {
  const frames = devices.map(async (entry): Promise<OutboundFrame[]> => {
    try {
      const record = await sessionForRoute(m, to, entry);
      return [{ to, toDevice: entry.deviceId, ciphertext: encOne(m, record, entry.deviceId, text) }];
    } catch (error) {
      if (isClaimRefusedError(error)) return [];
      throw error;
    }
  });
  return (await Promise.all(frames)).flat();
}

const otherOwnDevices = async (m: CryptoManager) =>
  (await selfDevices(m)).filter(({ deviceId }) => deviceId !== m.deviceId);

/** On the account route, which is for peers whose devices are not known. */
async function encryptToAccount(m: CryptoManager, user: string, text: string) {
  if (user !== m.myUserId && hadEntry(m, user)) throw new Error(ERR_PEER_LIST_UNREADABLE);
  return encOne(m, await sessionForRoute(m, user), undefined, text);
}

export async function encryptTo(m: CryptoManager, user: string, text: string): Promise<string> {
  const ciphertext = await encryptToAccount(m, user, text);
  await m.persistSessions();
  return ciphertext;
}

/** A message for every device of the recipient and, with a text for them, a copy for one's own other devices. */
export async function encryptToAll(m: CryptoManager, to: string, text: string, ownCopy?: string) {
  const own = ownCopy === undefined ? [] : await otherOwnDevices(m);
  const devices = to === m.myUserId ? await otherOwnDevices(m) : (await contactRoute(m, to)).devices;
  const frames: OutboundFrame[] = devices
    ? await encryptToDevices(m, to, devices, text)
    : [{ to, ciphertext: await encryptToAccount(m, to, text) }];
  if (ownCopy !== undefined) frames.push(...(await encryptToDevices(m, m.myUserId, own, ownCopy)));
  await m.persistSessions();
  return frames;
}

export async function syncToMyDevices(m: CryptoManager, text: string) {
  const frames = await encryptToDevices(m, m.myUserId, await otherOwnDevices(m), text);
  await m.persistSessions();
  return frames;
}

export async function encryptToMyDevice(m: CryptoManager, device: string, text: string) {
  const entry = (await selfDevices(m)).find(({ deviceId }) => deviceId === device);
  if (!entry) throw new Error('[crypto] target device is not a trusted device of this account');
  const ciphertext = encOne(m, await sessionForRoute(m, m.myUserId, entry), device, text);
  await m.persistSessions();
  return ciphertext;
}

export async function deleteSession(m: CryptoManager, peer: string) {
  for (const held of [m.sessions, m.failures, m.lastReestablish]) {
    for (const key of [...held.keys()]) if (isRouteOf(key, peer)) held.delete(key);
  }
  await m.persistSessions().catch(() => {});
}
