import type { ContactRoute, DeviceFindings } from './deviceFindings';
import { anchorOf, type DeviceEntry, type DeviceRegistry, isAnchor } from './deviceRegistry';
import type { Install } from './install';
import type { PinStore } from './pinStore';

/** The peer's device list is needed and cannot be had: what is written to the peer waits. */
export const ERR_PEER_LIST_UNREADABLE = '[crypto] contact device list empty or unreadable: held';
export const isPeerListUnreadableError = (error: unknown) =>
  error instanceof Error && error.message === ERR_PEER_LIST_UNREADABLE;

/** Finds the devices to encrypt for, and the key that stands for a person. */
export class Contacts {
  constructor(
    private readonly install: Install,
    private readonly registry: DeviceRegistry,
    private readonly pins: PinStore,
  ) {}

  /** Each device that the peer's anchor vouches for, or the account as a whole. */
  async contactRoute(peer: string, findings?: DeviceFindings): Promise<ContactRoute> {
    if (!findings) return this.readRoute(peer);
    findings.routes ??= new Map();
    const { routes } = findings;
    const read = routes.get(peer) ?? this.readRoute(peer, findings);
    routes.set(peer, read);
    try {
      const route = await read;
      // The peer had no devices when the list was read, and has registered one since.
      if (!route.account || !this.pins.hadEntry(peer)) return route;
    } catch (error) {
      if (routes.get(peer) === read) routes.delete(peer);
      throw error;
    }
    if (routes.get(peer) === read) routes.delete(peer);
    return this.contactRoute(peer, findings);
  }

  private async readRoute(peer: string, findings?: DeviceFindings): Promise<ContactRoute> {
    const { install, pins, registry } = this;
    const list = await registry.peerList(peer);
    const anchor = list && anchorOf(list, pins.get(peer)?.key);
    if (anchor) {
      pins.followKey(peer, { key: anchor.idSign, entry: true }, list, findings);
      const devices = list.filter((entry) => entry === anchor || registry.certifies(anchor.idSign, entry));
      for (const { idSign, idDh } of devices) pins.noteDhKey(peer, idSign, idDh);
      return { devices };
    }
    if (list)
      install.reportRateLimited(list.length > 0 ? 'device_registry_no_anchor' : 'device_registry_empty', 'peer');
    if (!pins.hadEntry(peer)) return { account: true };
    install.reportRateLimited('peer_list_unreadable', 'peer');
    throw new Error(ERR_PEER_LIST_UNREADABLE);
  }

  /** The own account's devices other than this one. */
  async otherOwnDevices(findings?: DeviceFindings): Promise<DeviceEntry[]> {
    const read = findings?.ownDevices ?? this.registry.selfDevices();
    if (findings) findings.ownDevices = read;
    return (await read).filter(({ deviceId }) => deviceId !== this.install.deviceId);
  }

  async ensurePeersHeld(peers: string[], findings?: DeviceFindings) {
    const others = peers.filter((peer) => peer !== this.install.userId);
    const results = await Promise.allSettled(others.map((peer) => this.contactRoute(peer, findings)));
    const unreadable = results.find(
      (result) => result.status === 'rejected' && isPeerListUnreadableError(result.reason),
    );
    if (unreadable) throw new Error(ERR_PEER_LIST_UNREADABLE);
  }

  /** The peer's first-device key as the back end has it now; null when it has none to give. */
  async peerFirstKey(peer: string) {
    const devs = await this.registry.fetch(peer).catch(() => []);
    const anchor = anchorOf(devs, this.pins.get(peer)?.key);
    if (anchor) return { key: anchor.idSign, entry: true, devs };
    const key = await this.accountKey(peer);
    return key ? { key, entry: false } : null;
  }

  async anchorIdSignPub(user: string): Promise<string | null> {
    const anchor = (await this.registry.fetch(user).catch(() => [])).find(isAnchor);
    return anchor?.idSign ?? this.accountKey(user);
  }

  private async accountKey(user: string): Promise<string | null> {
    const bundle = await this.registry.accountBundle(user).catch(() => null);
    return bundle?.idSignPub ?? null;
  }
}
