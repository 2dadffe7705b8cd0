import { safetyFingerprint } from '../certificates';
import type { CryptoManager } from '../cryptoManager';
import { linkCode, linkCodeMatches } from '../linkCode';
import { anchorIdSignPub, followKey, peerFirstKey, sessionsWith } from './pins';
import { registerThisDevice } from './preKeys';
import { withIdentity } from './registry';

/** Another device that asks to join the account. */
export interface PendingLink {
  deviceId: string;
  platform: string;
  label: string;
  /** The user compares it with the code that the other device shows. */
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

const linkRequests = async (m: CryptoManager) => withIdentity((await m.rest.listLinkRequests(m.sessionToken)).requests);

export async function pendingLinks(m: CryptoManager): Promise<PendingLink[]> {
  const own = m.engine.idSignPub();
  return (await linkRequests(m)).map(({ deviceId, platform, label, idSign }) => ({
    deviceId,
    platform,
    label,
    code: linkCode(own, idSign, m.clock.now()),
  }));
}

/** False when the device no longer asks, or shows another code. */
export async function approveLink(m: CryptoManager, device: string, code: string): Promise<boolean> {
  const request = (await linkRequests(m)).find(({ deviceId }) => deviceId === device);
  if (!request || !linkCodeMatches(m.engine.idSignPub(), request.idSign, code, m.clock.now())) return false;
  const cert = m.engine.signDeviceCert(request.idSign);
  await registerThisDevice(m);
  await m.rest.approveLinkReq(m.sessionToken, device, cert);
  return true;
}

export async function linkedDevices(m: CryptoManager): Promise<LinkedDevice[]> {
  const { devices = [] } = await m.rest.listDevices(m.sessionToken);
  return devices.map(({ deviceId, platform, label, addedAt, lastUsedAt, cert }) => ({
    deviceId,
    platform,
    label,
    addedAt,
    lastUsedAt,
    isAnchor: !cert,
    isThisDevice: deviceId === m.deviceId,
  }));
}

function keepLinkAsked(m: CryptoManager, key: string | null) {
  m.linkAsked = key;
  m.records.saveSecure(m.names.linkAskedName, key).catch(() => {});
}

export async function myLinkCode(m: CryptoManager): Promise<string | null> {
  const anchor = await anchorIdSignPub(m, m.myUserId);
  if (!anchor) return null;
  if (m.ownFirst && m.linkAsked !== anchor) keepLinkAsked(m, anchor);
  return linkCode(anchor, m.engine.idSignPub(), m.clock.now());
}

/** This install publishes the account's keys itself, so an approval changes nothing for it. */
export function settleLinkApproval(m: CryptoManager): false {
  if (m.linkAsked) keepLinkAsked(m, null);
  return false;
}

export async function linkStatus(m: CryptoManager): Promise<string> {
  const { status } = await m.rest.getLinkStatus(m.sessionToken, m.deviceId);
  if (status === 'approved') settleLinkApproval(m);
  return status;
}

export async function safetyNumber(m: CryptoManager, peer: string): Promise<SafetyNumberResult> {
  if (sessionsWith(m, peer).keys.length === 0) return { kind: 'nosession' };
  const first = await peerFirstKey(m, peer);
  if (!first) return { kind: 'unreachable' };
  followKey(m, peer, { key: first.key, entry: first.entry }, first.devs);
  return { kind: 'ok', fp: safetyFingerprint(m.engine.idSignPub(), first.key), peerKey: first.key };
}
