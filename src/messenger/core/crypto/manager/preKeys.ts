import { ignoreFailure } from '#/base/inBackground';
import { log } from '#/base/log';
import type { NativeIdentityEngine, Parity } from '../identity';
import type { DeviceRegistry } from './deviceRegistry';
import { errorText } from './diagnostics';
import type { Install } from './install';

// One-time keys with even numbers are offered with the account's bundle, those with odd ones with this device's entry:
// so no key is ever handed out by both.
const parityOf = { account: 'even', device: 'odd' } as const;
const POOL_SIZE = 10;
const ACCOUNT_OFFER_LIMIT = 20;
const REFILL_BELOW = 5;

export interface DeviceMeta {
  platform?: string;
  label?: string;
}

export interface PreKeyPoolRecord {
  /** The lowest one-time key that may still be offered. */
  floor: number;
  /** This device's entry in the registry was posted with its own keys. */
  deviceRow: boolean;
  /** The certificate it was posted with; a first device has none. */
  cert?: string;
}

const idOf = (text: string): number => JSON.parse(text).id;

/** The public keys of this install as the back end offers them to others. */
export class PreKeys {
  meta: DeviceMeta = {};
  private pools: PreKeyPoolRecord | null = null;

  constructor(
    private readonly install: Install,
    private readonly identity: NativeIdentityEngine,
    private readonly registry: DeviceRegistry,
  ) {}

  private get recordName() {
    return `crypto.pools.${this.install.userId}` as const;
  }

  async load(isFreshIdentity: boolean) {
    const stored = await this.install.records.loadPlain<PreKeyPoolRecord>(this.recordName);
    this.pools = typeof stored?.floor === 'number' ? stored : null;
    if (isFreshIdentity) this.keep({ floor: 0, deviceRow: false });
  }

  async clear() {
    this.pools = null;
    await this.install.records.savePlain(this.recordName, null);
  }

  /** The certificate that this install published. The registry's copy is not trusted. */
  get ownCert() {
    return this.pools?.cert;
  }

  private keep(pools: PreKeyPoolRecord): PreKeyPoolRecord {
    this.pools = pools;
    this.install.records.savePlain(this.recordName, pools).catch(ignoreFailure);
    return pools;
  }

  private async poolRecord(): Promise<PreKeyPoolRecord> {
    if (this.pools) return this.pools;
    return this.install.once('pools', async () => {
      const [first = ''] = await this.identity.generateOneTimePreKeys(POOL_SIZE, 'odd');
      await this.identity.generateOneTimePreKeys(POOL_SIZE, 'even');
      return this.keep({ floor: idOf(first), deviceRow: false });
    });
  }

  private offer(kind: 'account' | 'device', floor: number): string[] {
    const hasParity = (id: number, parity: Parity) => (id % 2 === 0) === (parity === 'even');
    const offered = this.identity
      .packBundle()
      .oneTimePreKeys.map((text) => ({ id: idOf(text), text }))
      .filter(({ id }) => id >= floor && hasParity(id, parityOf[kind]))
      .sort((one, other) => one.id - other.id)
      .map(({ text }) => text);
    return kind === 'account' ? offered.slice(-ACCOUNT_OFFER_LIMIT) : offered;
  }

  async publish() {
    const { floor } = await this.poolRecord();
    const { identityKey, signedPreKey } = this.identity.packBundle();
    const oneTimePreKeys = this.offer('account', floor);
    await this.install.rest.publishKeys(this.install.sessionToken, { identityKey, signedPreKey, oneTimePreKeys });
  }

  /** Registers this device, without a certificate as the account's first one. */
  async registerThisDevice(cert = '', meta: DeviceMeta = this.meta) {
    const pools = await this.poolRecord();
    const { deviceId, rest, sessionToken } = this.install;
    const { identityKey, signedPreKey } = this.identity.packBundle();
    const oneTimePreKeys = this.offer('device', pools.floor);
    await rest.publishDeviceKeys(sessionToken, { deviceId, identityKey, signedPreKey, oneTimePreKeys, cert, ...meta });
    if (pools.deviceRow && (pools.cert ?? '') === cert) return;
    this.keep({ floor: pools.floor, deviceRow: true, ...(cert && { cert }) });
  }

  /** Gives whether the device had to be registered. */
  async registerAtFirstStart(): Promise<boolean> {
    const { deviceId, rest, sessionToken } = this.install;
    const { devices = [] } = await rest.listDevices(sessionToken);
    const { deviceRow } = await this.poolRecord();
    if (deviceRow && devices.some((device) => device.deviceId === deviceId)) return false;
    await this.registerThisDevice();
    return true;
  }

  /** Replaces a one-time key that a peer's handshake has used, here and on the back end. */
  async afterOpkConsumed(id: number | null) {
    try {
      if (!(await this.identity.consumeOpk(id))) return;
      await this.publish();
      await this.replenishDeviceKeys();
    } catch (error) {
      if (!this.install.isClosed) log.warn('crypto', 'prekey top-up failed', error);
    }
  }

  replenishDeviceKeys(): Promise<void> {
    const { deviceId, rest, sessionToken, userId } = this.install;
    return this.install.once('replenish', async () => {
      const devices = await this.registry.fetch(userId).catch(() => []);
      if (!devices.some((device) => device.deviceId === deviceId)) return;
      const left = await rest.countDevicePreKeys(sessionToken, deviceId).catch(() => null);
      if (!left || left.count >= REFILL_BELOW) return;
      try {
        await this.poolRecord();
        const minted = await this.identity.generateOneTimePreKeys(POOL_SIZE - left.count, 'odd');
        await rest.uploadDevicePreKeys(sessionToken, deviceId, minted).catch(ignoreFailure);
      } catch (error) {
        this.install.report('opk_mint_failed', { err: errorText(error) });
      }
    });
  }
}
