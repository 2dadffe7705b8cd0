import type { DeviceBundle } from '../../rest';
import { verifyDeviceCert } from '../certificates';
import { keyBytes } from '../derive';
import type { NativeIdentityEngine } from '../identity';
import { errorText } from './diagnostics';
import type { Install } from './install';

const ownListLife = 2000;
const retryPause = 500;
const rememberedCerts = 1000;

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

/** Leaves out entries whose identity keys cannot be read. */
export const withIdentity = <Listed extends { identityKey: string }>(listed: Listed[] = []) =>
  listed.flatMap((one) => {
    try {
      return [{ ...one, ...readIdentityKey(one.identityKey) }];
    } catch {
      return [];
    }
  });

/** A first device has no certificate; it makes those of its user's other devices. */
export const isAnchor = (entry: DeviceEntry) => !entry.cert;

/** The anchor with the trusted key, else the first one. */
export const anchorOf = (list: DeviceEntry[], trusted?: string) =>
  list.find((entry) => isAnchor(entry) && entry.idSign === trusted) ?? list.find(isAnchor);

/** Reads device lists and checks device certificates. */
export class DeviceRegistry {
  private ownList: { at: number; devices: DeviceEntry[] } | null = null;
  /** Certificates never change, and checking one costs as much as encrypting several messages. */
  private readonly goodCerts = new Set<string>();

  constructor(
    private readonly install: Install,
    private readonly identity: NativeIdentityEngine,
  ) {}

  /** Straight from the back end. */
  async fetch(user: string): Promise<DeviceEntry[]> {
    const { rest, sessionToken } = this.install;
    return withIdentity((await rest.listDeviceBundles(sessionToken, user)).devices);
  }

  read(user: string): Promise<DeviceEntry[]> {
    const { install, ownList } = this;
    const isOwn = user === install.userId;
    if (isOwn && ownList && install.clock.now() - ownList.at < ownListLife) return Promise.resolve(ownList.devices);
    return install.once(`registry ${user}`, async () => {
      const devices = await this.fetch(user).catch(async () => {
        await install.clock.wait(retryPause);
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
    if (this.goodCerts.size === rememberedCerts) this.goodCerts.clear();
    this.goodCerts.add(key);
    return true;
  }
}
