import { type DeviceBundle, statusOf } from '../../rest';
import { verifyDeviceCert } from '../certificates';
import { keyBytes } from '../derive';
import { type PeerBundle, unpackBundle } from '../handshake';
import type { NativeIdentityEngine } from '../identity';
import { errorText } from './diagnostics';
import type { Install } from './install';

const OWN_LIST_LIFE_MS = 2000;
const RETRY_PAUSE_MS = 500;
const REMEMBERED = 1000;

/** The two public keys of an identity. */
interface IdentityKeys {
  idSign: string;
  idDh: string;
}

/** One device of a user, as the registry lists it. Its keys were signed together. */
export interface DeviceEntry extends DeviceBundle, IdentityKeys {}

function readIdentityKey(text: string): IdentityKeys {
  const { idSign, idDh } = JSON.parse(text);
  keyBytes(idSign);
  keyBytes(idDh);
  return { idSign, idDh };
}

/** Leaves out entries whose keys `read` refuses. */
function withKeys<Listed>(listed: Listed[] = [], read: (one: Listed) => IdentityKeys) {
  return listed.flatMap((one) => {
    try {
      return [{ ...one, ...read(one) }];
    } catch {
      return [];
    }
  });
}

/** For devices that ask to be linked. What they claim is not signed. */
export const withIdentity = <Listed extends { identityKey: string }>(listed?: Listed[]) =>
  withKeys(listed, ({ identityKey }) => readIdentityKey(identityKey));

/** A first device has no certificate; it makes those of its user's other devices. */
export const isAnchor = (entry: DeviceEntry) => !entry.cert;

/** The anchor with the trusted key, else the first one. */
export const anchorOf = (list: DeviceEntry[], trusted?: string) =>
  list.find((entry) => isAnchor(entry) && entry.idSign === trusted) ?? list.find(isAnchor);

/** Reads the keys that the back end has of people, and checks their signatures. */
export class DeviceRegistry {
  private ownList: { at: number; devices: DeviceEntry[] } | null = null;
  /** Certificates never change, and checking one costs as much as encrypting several messages. */
  private readonly goodCerts = new Set<string>();
  /** The keys of entries whose signature was checked. */
  private readonly signedKeys = new Map<string, IdentityKeys>();

  constructor(
    private readonly install: Install,
    private readonly identity: NativeIdentityEngine,
  ) {}

  /**
   * Straight from the back end. An entry whose keys were never signed together is left out: anybody can list the signing
   * key of somebody else beside a Diffie-Hellman key of their own.
   */
  async fetch(user: string): Promise<DeviceEntry[]> {
    const { rest, sessionToken } = this.install;
    const { devices } = await rest.listDeviceBundles(sessionToken, user);
    return withKeys(devices, (device) => this.checkedKeys(device));
  }

  private checkedKeys({ identityKey, signedPreKey }: DeviceBundle): IdentityKeys {
    const name = `${identityKey} ${signedPreKey}`;
    const known = this.signedKeys.get(name);
    if (known) return known;
    const { idSignPub, idDhPub } = unpackBundle({ identityKey, signedPreKey });
    const keys = { idSign: idSignPub, idDh: idDhPub };
    if (this.signedKeys.size === REMEMBERED) this.signedKeys.clear();
    this.signedKeys.set(name, keys);
    return keys;
  }

  /** The keys of an account as a whole. Null when the back end has none, or none that were signed together. */
  async accountBundle(user: string): Promise<PeerBundle | null> {
    const { rest, sessionToken } = this.install;
    const fetched = await rest.fetchKeys(sessionToken, user).catch((error) => {
      if (statusOf(error) === 404) return null;
      throw error;
    });
    try {
      return fetched && unpackBundle(fetched);
    } catch {
      return null;
    }
  }

  read(user: string): Promise<DeviceEntry[]> {
    const { install, ownList } = this;
    const isOwn = user === install.userId;
    if (isOwn && ownList && Math.abs(install.clock.now() - ownList.at) < OWN_LIST_LIFE_MS)
      return Promise.resolve(ownList.devices);
    return install.once(`registry ${user}`, async () => {
      const devices = await this.fetch(user).catch(async () => {
        await install.clock.wait(RETRY_PAUSE_MS);
        return this.fetch(user);
      });
      if (isOwn && devices.length > 0) this.ownList = { at: install.clock.now(), devices };
      return devices;
    });
  }

  /** Null when the list cannot be read. */
  async peerList(user: string): Promise<DeviceEntry[] | null> {
    try {
      return await this.read(user);
    } catch (error) {
      const scope = user === this.install.userId ? 'self' : 'peer';
      this.install.report('device_registry_unavailable', { scope, err: errorText(error) });
      return null;
    }
  }

  /** The devices of the own account that this install vouches for; none when the list cannot be read. */
  async selfDevices(): Promise<DeviceEntry[]> {
    const list = (await this.peerList(this.install.userId)) ?? [];
    const own = this.identity.idSignPub();
    const kept = list.filter((entry) => (isAnchor(entry) ? entry.idSign === own : this.certifies(own, entry)));
    if (kept.length < list.length) this.install.reportRateLimited('own_list_foreign_entry', 'self');
    return kept;
  }

  certifies(key: string, { idSign, cert }: DeviceEntry): boolean {
    return Boolean(cert) && this.isCertified(key, idSign, cert ?? '');
  }

  /** Whether the key is the entry's own or certified it. */
  vouches(key: string, entry: DeviceEntry): boolean {
    return entry.idSign === key || this.certifies(key, entry);
  }

  isCertified(anchor: string, device: string, cert: string): boolean {
    const key = `${anchor} ${device} ${cert}`;
    if (this.goodCerts.has(key)) return true;
    if (!verifyDeviceCert(anchor, device, cert)) return false;
    if (this.goodCerts.size === REMEMBERED) this.goodCerts.clear();
    this.goodCerts.add(key);
    return true;
  }
}
