import { statusOf } from '../../rest';
import { type PeerBundle, unpackBundle } from '../handshake';
import type { NativeIdentityEngine } from '../identity';
import { type Contacts, ERR_PEER_LIST_UNREADABLE, isPeerListUnreadableError } from './contacts';
import type { DeviceFindings } from './deviceFindings';
import type { DeviceEntry } from './deviceRegistry';
import type { Install } from './install';
import { addressOf } from './peerAddress';
import type { PinStore } from './pinStore';
import { needsRemint, type SessionRecord } from './sessionRecord';
import type { SessionStore } from './sessionStore';

export const ERR_CLAIM_REFUSED = '[crypto] device claim refused: key mismatch or unavailable';
export const isClaimRefusedError = (error: unknown) => error instanceof Error && error.message === ERR_CLAIM_REFUSED;

/** The device is not in the list, or not certified. A new device appears there some time after its approval. */
const ERR_NOT_OWN_DEVICE = '[crypto] target device is not a trusted device of this account';
export const isNotOwnDeviceError = (error: unknown) => error instanceof Error && error.message === ERR_NOT_OWN_DEVICE;

const CLAIM_PAUSE_MS = 500;

/** One encrypted message on its way to one device, or to a user as a whole. */
export interface OutboundFrame {
  to: string;
  toDevice?: string;
  ciphertext: string;
}

export interface Encrypted {
  /** Those for the recipient first, then the copies for one's own other devices. */
  frames: OutboundFrame[];
  /** False when a device of the recipient gave out no keys and was left out. */
  isComplete: boolean;
}

/** Encrypts messages for the devices of people, and begins the sessions that this takes. */
export class Encryptor {
  constructor(
    private readonly install: Install,
    private readonly identity: NativeIdentityEngine,
    private readonly contacts: Contacts,
    private readonly pins: PinStore,
    private readonly sessions: SessionStore,
  ) {}

  /**
   * A message for every device of the recipient, but for those that have it already (`served`), and with a text for
   * them a copy for one's own other devices.
   */
  async encryptToDevices(
    to: string,
    text: string,
    ownCopy?: string,
    findings?: DeviceFindings,
    served: string[] = [],
  ): Promise<Encrypted> {
    const { contacts, install } = this;
    const own = ownCopy === undefined ? [] : await contacts.otherOwnDevices(findings);
    const listed =
      to === install.userId
        ? await contacts.otherOwnDevices(findings)
        : (await contacts.contactRoute(to, findings)).devices;
    const devices = listed?.filter(({ deviceId }) => !served.includes(deviceId));
    const frames = devices
      ? await this.framesFor(to, devices, text)
      : [{ to, ciphertext: await this.encryptToAccount(to, text) }];
    const isComplete = frames.length === (devices?.length ?? 1);
    if (ownCopy !== undefined) frames.push(...(await this.framesFor(install.userId, own, ownCopy)));
    await this.sessions.save();
    return { frames, isComplete };
  }

  /** On the account's own address, which is for peers whose devices are not known. */
  async encryptTo(user: string, text: string): Promise<string> {
    const ciphertext = await this.encryptToAccount(user, text);
    await this.sessions.save();
    return ciphertext;
  }

  async encryptToMyDevice(device: string, text: string, findings?: DeviceFindings): Promise<string> {
    const { userId } = this.install;
    const entry = (await this.contacts.otherOwnDevices(findings)).find(({ deviceId }) => deviceId === device);
    if (!entry) throw new Error(ERR_NOT_OWN_DEVICE);
    const ciphertext = this.encryptWith(userId, await this.sessionFor(userId, entry), device, text);
    await this.sessions.save();
    return ciphertext;
  }

  encryptWith(user: string, record: SessionRecord, device: string | undefined, text: string): string {
    const address = addressOf(this.install, user, device);
    return this.sessions.encrypt(address, record, device, text, this.identity.cipher);
  }

  /** A bundle for a new handshake with an address that was used before. */
  async freshBundle(user: string, device?: string): Promise<PeerBundle | undefined> {
    if (!device) return this.accountBundle(user);
    const devices = user === this.install.userId ? await this.contacts.otherOwnDevices() : await this.peerDevices(user);
    const entry = devices.find(({ deviceId }) => deviceId === device);
    return entry && this.claimBoundBundle(user, entry);
  }

  private async peerDevices(user: string) {
    try {
      return (await this.contacts.contactRoute(user)).devices ?? [];
    } catch (error) {
      if (isPeerListUnreadableError(error)) return [];
      throw error;
    }
  }

  private async accountBundle(user: string) {
    const { rest, sessionToken } = this.install;
    const bundle = unpackBundle(await rest.fetchKeys(sessionToken, user));
    this.pins.followAccountKey(user, bundle.idSignPub);
    this.pins.noteDhKey(user, bundle.idSignPub, bundle.idDhPub);
    return bundle;
  }

  /** Takes one of the device's one-time keys, and nothing when its keys are not those of its registry entry. */
  private async claimBoundBundle(user: string, entry: DeviceEntry): Promise<PeerBundle | undefined> {
    const claimed = await this.claim(user, entry.deviceId);
    if (!claimed) return undefined;
    const { identityKey, signedPreKey } = entry;
    if (claimed.identityKey !== identityKey || claimed.signedPreKey !== signedPreKey) {
      this.install.reportRateLimited('claim_identity_mismatch', 'peer');
      return undefined;
    }
    return unpackBundle({ identityKey, signedPreKey, oneTimePreKey: claimed.oneTimePreKey });
  }

  /** Undefined when the back end refuses. Without any answer the claim fails: that says nothing about the device. */
  private async claim(user: string, device: string) {
    const { clock, rest, sessionToken } = this.install;
    const ask = () => rest.claimDevicePreKey(sessionToken, user, device);
    try {
      return await ask().catch(async (error) => {
        const status = statusOf(error);
        if (status !== undefined && status < 500) throw error;
        await clock.wait(CLAIM_PAUSE_MS);
        return ask();
      });
    } catch (error) {
      if (statusOf(error) === undefined) throw error;
      return undefined;
    }
  }

  /** One frame for each device; those that give out no keys are left out. */
  private async framesFor(to: string, devices: DeviceEntry[], text: string): Promise<OutboundFrame[]> {
    const frames = devices.map(async (entry): Promise<OutboundFrame[]> => {
      try {
        const record = await this.sessionFor(to, entry);
        return [{ to, toDevice: entry.deviceId, ciphertext: this.encryptWith(to, record, entry.deviceId, text) }];
      } catch (error) {
        if (isClaimRefusedError(error)) return [];
        throw error;
      }
    });
    return (await Promise.all(frames)).flat();
  }

  private async encryptToAccount(user: string, text: string) {
    if (user !== this.install.userId && this.pins.hadEntry(user)) throw new Error(ERR_PEER_LIST_UNREADABLE);
    return this.encryptWith(user, await this.sessionFor(user), undefined, text);
  }

  /** The record as far as it can still be used: a device or a user that goes by other keys now needs a new session. */
  private heldRecord(user: string, entry?: DeviceEntry): SessionRecord | undefined {
    const address = addressOf(this.install, user, entry?.deviceId);
    const record = this.sessions.get(address);
    if (!record) return undefined;
    // The peer wrote from this device before it was listed.
    if (entry && record.s.peerIdSignPub === entry.idDh) record.s.peerIdSignPub = entry.idSign;
    const held = record.s.peerIdSignPub;
    // Nothing vouches for the key of a session from before there were pins. The account's bundle will say.
    if (!entry && user !== this.install.userId && !this.pins.get(user)) return undefined;
    const expected = entry ? entry.idSign : (this.pins.get(user)?.key ?? held);
    if (held === expected) return record;
    this.sessions.drop(address);
    return undefined;
  }

  /** Begins a session where none can be used. Everybody who asks meanwhile shares it. */
  private async sessionFor(user: string, entry?: DeviceEntry): Promise<SessionRecord> {
    const { identity, install, sessions } = this;
    const address = addressOf(install, user, entry?.deviceId);
    const work = `session ${address.key}`;
    const underWay = install.pending<SessionRecord>(work);
    if (underWay) return underWay;

    const record = this.heldRecord(user, entry);
    if (record && !needsRemint(record, install.clock.now())) return record;
    return install.once(work, async () => {
      const bundle = entry ? await this.claimBoundBundle(user, entry) : await this.accountBundle(user);
      // The peer may have begun while the keys were fetched; its handshake cannot be answered twice.
      const present = this.heldRecord(user, entry);
      if (present && (!bundle || present !== record || present.established)) return present;
      if (!bundle) throw new Error(ERR_CLAIM_REFUSED);
      const initiated = identity.initiate(address.own, address.peer, bundle);
      return present ? sessions.remint(address, present, initiated) : sessions.begin(address, initiated);
    });
  }
}
