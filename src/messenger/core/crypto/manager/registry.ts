import type { DeviceBundle } from '../../rest';
import { verifyDeviceCert } from '../certificates';
import type { CryptoManager } from '../cryptoManager';
import { keyBytes } from '../derive';
import { errorText } from './diagnostics';

const ownRegistryLife = 2000;
const retryPause = 500;

/** One device of a user, as the registry lists it, with the two public keys read out. */
export interface DeviceEntry extends DeviceBundle {
  idSign: string;
  idDh: string;
}

/** The two public keys of an identity as the back end carries them. */
export function readIdentityKey(text: string): { idSign: string; idDh: string } {
  const { idSign, idDh } = JSON.parse(text);
  keyBytes(idSign);
  keyBytes(idDh);
  return { idSign, idDh };
}

/** Leaves out whatever has no readable identity: it vouches for nobody and cannot be written to. */
export const withIdentity = <Listed extends { identityKey: string }>(listed: Listed[] = []) =>
  listed.flatMap((one) => {
    try {
      return [{ ...one, ...readIdentityKey(one.identityKey) }];
    } catch {
      return [];
    }
  });

/** Straight from the back end. */
export async function fetchRegistry(m: CryptoManager, user: string): Promise<DeviceEntry[]> {
  return withIdentity((await m.rest.listDeviceBundles(m.sessionToken, user)).devices);
}

export function readDeviceRegistry(m: CryptoManager, user: string): Promise<DeviceEntry[]> {
  const cached = m.ownRegistry;
  if (user === m.myUserId && cached && m.clock.now() - cached.at < ownRegistryLife) {
    return Promise.resolve(cached.devices);
  }
  return m.once(`registry ${user}`, async () => {
    const devices = await fetchRegistry(m, user).catch(async () => {
      await m.clock.wait(retryPause);
      return fetchRegistry(m, user);
    });
    if (user === m.myUserId && devices.length > 0) m.ownRegistry = { at: m.clock.now(), devices };
    return devices;
  });
}

/** Null when the registry cannot be read. */
export async function peerList(m: CryptoManager, user: string): Promise<DeviceEntry[] | null> {
  try {
    return await readDeviceRegistry(m, user);
  } catch (error) {
    const scope = user === m.myUserId ? 'self' : 'peer';
    m.report('device_registry_unavailable', { scope, err: errorText(error) });
    return null;
  }
}

/** A first device has no certificate; it makes those of its user's other devices. */
export const isAnchor = (entry: DeviceEntry) => !entry.cert;

export const certifies = (m: CryptoManager, key: string, entry: DeviceEntry) =>
  Boolean(entry.cert) && m.checkCert(key, entry.idSign, entry.cert ?? '');

/** Whether the key is the entry's own or certified it. */
export const vouches = (m: CryptoManager, key: string, entry: DeviceEntry) =>
  entry.idSign === key || certifies(m, key, entry);

/** The anchor with the trusted key, else the first one. */
export const anchorOf = (list: DeviceEntry[], trusted?: string) =>
  list.find((entry) => isAnchor(entry) && entry.idSign === trusted) ?? list.find(isAnchor);

/** The devices of the own account that this install vouches for; null when the registry cannot be read. */
export async function ownDevices(m: CryptoManager): Promise<DeviceEntry[] | null> {
  const list = await peerList(m, m.myUserId);
  if (!list) return null;
  const own = m.engine.idSignPub();
  const kept = list.filter((entry) => (isAnchor(entry) ? entry.idSign === own : certifies(m, own, entry)));
  if (kept.length < list.length) m.reportRateLimited('own_list_foreign_entry', 'self');
  return kept;
}

export const selfDevices = async (m: CryptoManager) => (await ownDevices(m)) ?? [];

/** Certificates never change, and checking one costs as much as encrypting several messages. */
export function createCertCheck() {
  const good = new Set<string>();
  return (anchor: string, device: string, cert: string) => {
    const key = `${anchor} ${device} ${cert}`;
    if (good.has(key)) return true;
    if (!verifyDeviceCert(anchor, device, cert)) return false;
    if (good.size === 1000) good.clear();
    good.add(key);
    return true;
  };
}
