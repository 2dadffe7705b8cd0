import { verifyDeviceCert } from '../crypto/certificates';
import { type CipherMessage, decrypt, encrypt } from '../crypto/chains';
import { type ChainSession, type HandshakeHeader, unpackBundle } from '../crypto/handshake';
import { createIdentityEngine } from '../crypto/identity';
import { linkCode } from '../crypto/linkCode';
import { ignoreEnvelope, messageEnvelope, selfSyncEnvelope } from '../envelope';
import { parseEnvelope } from '../envelopeParser';
import { newMsgId } from '../messages';
import type { DeviceBundle } from '../rest';
import { type Meeting, readFrames, shownAs, signIn, type TestPerson } from './people';
import { createTestPhone } from './phone';

/** The sessions with one other device, the one to write with apart. */
interface Route {
  writing?: { session: ChainSession; header?: HandshakeHeader };
  /** By the key that began the handshake. */
  sessions: Map<string, ChainSession>;
}

/**
 * Another device of somebody's account, as other makers would write it. It asks to be linked, shows a code, and posts
 * its keys with the certificate that the phone made for it.
 */
export async function linkDevice(meeting: Meeting, owner: TestPerson) {
  const { store } = createTestPhone();
  const { auth, rest, session, userId } = await signIn(meeting, owner.username, store);
  const engine = createIdentityEngine(userId, store.of(userId));
  await engine.load();
  const deviceId = `${userId}.${engine.deviceSuffix()}`;
  const { identityKey, signedPreKey, oneTimePreKeys } = engine.packBundle();
  const shown: string[] = [];
  const seen = new Set<string>();
  const routes = new Map<string, Route>();

  const own = { deviceId, platform: 'desktop', label: 'Desktop' };
  await rest.req('/messages/devices/link-request', { method: 'POST', session, body: { ...own, identityKey } });
  const devicesOf = async (user: string) => {
    const { devices = [] } = await rest.listDeviceBundles(session, user);
    const first = devices.find(({ cert }) => !cert);
    const anchor = first ? signerOf(first) : '';
    return {
      anchor,
      devices: devices.filter((one) => one === first || verifyDeviceCert(anchor, signerOf(one), one.cert ?? '')),
    };
  };
  const { anchor } = await devicesOf(userId);
  if (!(await owner.manager.approveLink(deviceId, linkCode(anchor, engine.idSignPub()))))
    throw new Error('The code was refused');
  const { cert = '' } = (await rest.getLinkStatus(session, deviceId)) as { cert?: string };
  await rest.publishDeviceKeys(session, { ...own, identityKey, signedPreKey, oneTimePreKeys, cert });

  const routeTo = (device: string) => {
    const route: Route = routes.get(device) ?? { sessions: new Map() };
    routes.set(device, route);
    return route;
  };

  async function writeTo(user: string, device: DeviceBundle, text: string) {
    const route = routeTo(device.deviceId);
    if (!route.writing) {
      const bundle = unpackBundle(await rest.claimDevicePreKey(session, user, device.deviceId));
      // Somebody may have written first while the keys were fetched.
      if (!route.writing) {
        route.writing = engine.initiate(deviceId, device.deviceId, bundle);
        route.sessions.set(route.writing.header?.ek ?? '', route.writing.session);
      }
    }
    const { session: chain, header } = route.writing;
    const message = { ...encrypt(chain, userId, text, header), fromDevice: deviceId, srcDevice: deviceId };
    auth.actions.relaySend(user, JSON.stringify(message), { toDevice: device.deviceId });
  }

  function open(route: Route, message: CipherMessage) {
    const { x3dh, fromDevice = '' } = message;
    const known = x3dh ? route.sessions.get(x3dh.ek) : undefined;
    const fresh = x3dh && !known ? [engine.respond(deviceId, fromDevice, x3dh)] : [];
    for (const chain of known ? [known] : x3dh ? fresh : route.sessions.values()) {
      try {
        const text = decrypt(chain, message);
        if (x3dh) route.sessions.set(x3dh.ek, chain);
        return { text, chain };
      } catch {
        // Perhaps the next one.
      }
    }
    return undefined;
  }

  auth.actions.relaySetDevice(deviceId, false);
  readFrames(auth, async ({ ciphertext, src = '' }) => {
    const message: CipherMessage = JSON.parse(ciphertext);
    const route = routeTo(message.fromDevice ?? '');
    const opened = open(route, message);
    if (!opened) return true;
    // Where both sides began at once, the one with the smaller name goes on waiting for its answer.
    const waits =
      route.writing?.header && route.writing.session !== opened.chain && deviceId < (message.fromDevice ?? '');
    if (!waits || opened.text === ignoreEnvelope()) route.writing = { session: opened.chain };
    const envelope = parseEnvelope(opened.text);
    const copied = envelope.k === 'sync' && src === userId ? envelope : undefined;
    const text = copied ? parseEnvelope(copied.m) : envelope;
    if (text.k !== 'm' || seen.has(text.id)) return true;
    seen.add(text.id);
    shown.push(shownAs(src, copied?.to ?? userId, text.body));
    return true;
  });

  return {
    userId,
    shown,
    async write(to: string, text: string) {
      const envelope = messageEnvelope(newMsgId(), text);
      const copy = selfSyncEnvelope(to, envelope, Date.now());
      const [theirs, mine] = await Promise.all([devicesOf(to), devicesOf(userId)]);
      const others = mine.devices.filter((device) => device.deviceId !== deviceId);
      await Promise.all([
        ...theirs.devices.map((device) => writeTo(to, device, envelope)),
        ...others.map((device) => writeTo(userId, device, copy)),
      ]);
    },
    close: auth.close,
  };
}

const signerOf = ({ identityKey }: DeviceBundle): string => JSON.parse(identityKey).idSign;
