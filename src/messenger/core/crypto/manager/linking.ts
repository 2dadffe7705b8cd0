import { ignoreFailure } from '#/base/inBackground';
import { safetyFingerprint } from '../certificates';
import type { NativeIdentityEngine } from '../identity';
import { linkCode, linkCodeMatches } from '../linkCode';
import type { Contacts } from './contacts';
import { withIdentity } from './deviceRegistry';
import type { Install } from './install';
import { OwnRecord } from './ownRecord';
import type { PinStore } from './pinStore';
import type { PreKeys } from './preKeys';
import type { SessionStore } from './sessionStore';

/** Another device that asks to join the account. */
export interface PendingLink {
  deviceId: string;
  platform: string;
  label: string;
  /** The key that it asks with, and for which alone an answer counts: the back end could put another one in its place. */
  key: string;
  /** The user compares it with the code that the other device shows. Both change it every few minutes. */
  code: string;
}

export interface LinkedDevice {
  deviceId: string;
  platform: string;
  label: string;
  addedAt: number;
  lastUsedAt: number;
  isAnchor: boolean;
  isThisDevice: boolean;
}

export type SafetyNumberResult =
  { kind: 'nosession' } | { kind: 'unreachable' } | { kind: 'ok'; fp: string; peerKey: string };

/** Link codes of devices that join the account, and safety numbers of two accounts. */
export class Linking {
  /** The account's anchor key as held from earlier starts. */
  private ownFirst: string | null = null;
  /** The anchor key for which this install last showed a link code. */
  private linkAsked: string | null = null;
  private readonly ownFirstRecord;
  private readonly linkAskedRecord;

  constructor(
    private readonly install: Install,
    private readonly identity: NativeIdentityEngine,
    private readonly contacts: Contacts,
    private readonly pins: PinStore,
    private readonly sessions: SessionStore,
    private readonly preKeys: PreKeys,
  ) {
    const { records, userId } = install;
    this.ownFirstRecord = new OwnRecord<string | null>(records, `crypto.ownFirst.${userId}`, null);
    this.linkAskedRecord = new OwnRecord<string | null>(records, `crypto.linkAsked.${userId}`, null);
  }

  async load() {
    [this.ownFirst, this.linkAsked] = await Promise.all([this.ownFirstRecord.load(), this.linkAskedRecord.load()]);
  }

  async clear() {
    this.ownFirst = null;
    this.linkAsked = null;
    await Promise.all([this.ownFirstRecord.clear(), this.linkAskedRecord.clear()]);
  }

  private async requests() {
    const { rest, sessionToken } = this.install;
    return withIdentity((await rest.listLinkRequests(sessionToken)).requests);
  }

  async pendingLinks(): Promise<PendingLink[]> {
    const own = this.identity.idSignPub();
    return (await this.requests()).map(({ deviceId, platform, label, idSign }) => ({
      deviceId,
      platform,
      label,
      key: idSign,
      code: linkCode(own, idSign, this.install.clock.now()),
    }));
  }

  /** False when the device no longer asks with this key, or shows another code. */
  async approveLink(device: string, code: string, key: string): Promise<boolean> {
    const { clock, rest, sessionToken } = this.install;
    const request = (await this.requests()).find(({ deviceId, idSign }) => deviceId === device && idSign === key);
    if (!request || !linkCodeMatches(this.identity.idSignPub(), request.idSign, code, clock.now())) return false;
    const cert = this.identity.signDeviceCert(request.idSign);
    await this.preKeys.registerThisDevice();
    await rest.approveLinkReq(sessionToken, device, cert);
    return true;
  }

  async rejectLink(device: string) {
    await this.install.rest.rejectLinkReq(this.install.sessionToken, device);
  }

  async linkedDevices(): Promise<LinkedDevice[]> {
    const { rest, sessionToken } = this.install;
    const { devices = [] } = await rest.listDevices(sessionToken);
    return devices.map(({ deviceId, platform, label, addedAt, lastUsedAt, cert }) => ({
      deviceId,
      platform,
      label,
      addedAt,
      lastUsedAt,
      isAnchor: !cert,
      isThisDevice: deviceId === this.install.deviceId,
    }));
  }

  async removeLinkedDevice(device: string) {
    await this.install.rest.removeDeviceKey(this.install.sessionToken, device);
  }

  private keepLinkAsked(key: string | null) {
    this.linkAsked = key;
    this.linkAskedRecord.save(key).catch(ignoreFailure);
  }

  async myLinkCode(): Promise<string | null> {
    const anchor = await this.contacts.anchorIdSignPub(this.install.userId);
    if (!anchor) return null;
    if (this.ownFirst && this.linkAsked !== anchor) this.keepLinkAsked(anchor);
    return linkCode(anchor, this.identity.idSignPub(), this.install.clock.now());
  }

  async linkStatus(): Promise<string> {
    const { deviceId, rest, sessionToken } = this.install;
    const { status } = await rest.getLinkStatus(sessionToken, deviceId);
    if (status === 'approved' && this.linkAsked) this.keepLinkAsked(null);
    return status;
  }

  async safetyNumber(peer: string): Promise<SafetyNumberResult> {
    if (this.sessions.signersOf(peer).keys.length === 0) return { kind: 'nosession' };
    const first = await this.contacts.peerFirstKey(peer);
    if (!first) return { kind: 'unreachable' };
    this.pins.followKey(peer, { key: first.key, entry: first.entry }, first.devs);
    // The back end could hide the device list, and show words that do not stand for the key in use.
    if (this.pins.get(peer)?.key !== first.key) return { kind: 'unreachable' };
    return { kind: 'ok', fp: safetyFingerprint(this.identity.idSignPub(), first.key), peerKey: first.key };
  }
}
