import type { CryptoManager } from '../cryptoManager';
import type { Parity } from '../identity';
import { errorText } from './diagnostics';
import { fetchRegistry } from './registry';

// One-time keys with even numbers are offered with the account's bundle, those with odd ones with this device's row:
// so no key is ever handed out by both.
const parityOf = { account: 'even', device: 'odd' } as const;
const poolSize = 10;
const accountOfferLimit = 20;
const refillBelow = 5;

export interface DeviceMeta {
  platform?: string;
  label?: string;
}

const idOf = (text: string): number => JSON.parse(text).id;

export async function poolRecord(m: CryptoManager) {
  if (m.pools) return m.pools;
  return m.once('pools', async () => {
    const [first = ''] = await m.engine.generateOneTimePreKeys(poolSize, 'odd');
    await m.engine.generateOneTimePreKeys(poolSize, 'even');
    m.pools = { floor: idOf(first), deviceRow: false };
    m.keepPools();
    return m.pools;
  });
}

export function offer(m: CryptoManager, kind: 'account' | 'device', floor: number): string[] {
  const hasParity = (id: number, parity: Parity) => (id % 2 === 0) === (parity === 'even');
  const offered = m.engine
    .packBundle()
    .oneTimePreKeys.map((text) => ({ id: idOf(text), text }))
    .filter(({ id }) => id >= floor && hasParity(id, parityOf[kind]))
    .sort((one, other) => one.id - other.id)
    .map(({ text }) => text);
  return kind === 'account' ? offered.slice(-accountOfferLimit) : offered;
}

export async function publish(m: CryptoManager) {
  const { floor } = await poolRecord(m);
  const { identityKey, signedPreKey } = m.engine.packBundle();
  await m.rest.publishKeys(m.sessionToken, { identityKey, signedPreKey, oneTimePreKeys: offer(m, 'account', floor) });
}

/** Without a certificate this is a first device, and the others need one of its making. */
export async function registerThisDevice(m: CryptoManager, cert = '', meta: DeviceMeta = m.deviceMeta) {
  const pools = await poolRecord(m);
  const { identityKey, signedPreKey } = m.engine.packBundle();
  const oneTimePreKeys = offer(m, 'device', pools.floor);
  const { deviceId } = m;
  await m.rest.publishDeviceKeys(m.sessionToken, {
    deviceId,
    identityKey,
    signedPreKey,
    oneTimePreKeys,
    cert,
    ...meta,
  });
  if (pools.deviceRow && (pools.cert ?? '') === cert) return;
  pools.deviceRow = true;
  pools.cert = cert || undefined;
  m.keepPools();
}

export async function registerAtFirstStart(m: CryptoManager) {
  const { devices = [] } = await m.rest.listDevices(m.sessionToken);
  const { deviceRow } = await poolRecord(m);
  if (!deviceRow || !devices.some(({ deviceId }) => deviceId === m.deviceId)) await registerThisDevice(m);
}

/** Replaces a one-time key that a peer's handshake has used, here and on the back end. */
export async function afterOpkConsumed(m: CryptoManager, id: number | null) {
  try {
    if (!(await m.engine.consumeOpk(id))) return;
    await publish(m);
    await replenishDeviceKeys(m);
  } catch (error) {
    console.warn('[crypto] prekey top-up failed:', errorText(error));
  }
}

export const replenishDeviceKeys = (m: CryptoManager) =>
  m.once('replenish', async () => {
    const isListed = await fetchRegistry(m, m.myUserId)
      .then((devices) => devices.some(({ deviceId }) => deviceId === m.deviceId))
      .catch(() => false);
    if (!isListed) return;
    const left = await m.rest.countDevicePreKeys(m.sessionToken, m.deviceId).catch(() => null);
    if (!left || left.count >= refillBelow) return;
    try {
      await poolRecord(m);
      const minted = await m.engine.generateOneTimePreKeys(poolSize - left.count, 'odd');
      await m.rest.uploadDevicePreKeys(m.sessionToken, m.deviceId, minted).catch(() => {});
    } catch (error) {
      m.report('opk_mint_failed', { err: errorText(error) });
    }
  });
