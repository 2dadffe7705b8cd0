import { randomUUID } from 'node:crypto';
import { setTimeout as wait } from 'node:timers/promises';
import { WebSocket } from 'ws';
import { type Bundle, type Header, Identity, isCertified, linkCode, type Message, type Session } from './cipher.ts';

const approvalPause = 200;
const reconnectPause = 200;

interface ListedDevice extends Bundle {
  deviceId: string;
  cert?: string;
}

/** The sessions with one other device, the one to write with apart. */
interface Peer {
  writing?: { session: Session; header?: Header };
  /** By the key that began the handshake. */
  sessions: Map<string, Session>;
}

// biome-ignore lint/suspicious/noExplicitAny: envelopes are kept as they came.
type Envelope = any;

interface Options {
  /** The address of the messenger's back end. */
  url: string;
  session: string;
  userId: string;
  platform?: string;
  label?: string;
  now?(): number;
}

interface ReceivedText {
  from: string;
  /** The person it was for, or the group. */
  to: string;
  text: string;
}

export type LinkedDevice = Awaited<ReturnType<typeof askToBeLinked>>;

/**
 * Another device of somebody's account, such as a desktop. It asks to be linked, shows a code, and once it is approved
 * takes the history and every text that comes.
 */
export async function askToBeLinked({ url, session, userId, now = Date.now, ...about }: Options) {
  const { platform = 'web', label = 'Desktop' } = about;
  const identity = new Identity();
  const deviceId = `${userId}.${identity.signer.slice(0, 16)}`;
  const envelopes: Envelope[] = [];
  const texts: ReceivedText[] = [];
  const contacts: object[] = [];
  const groups: object[] = [];
  const seen = new Set<string>();
  const peers = new Map<string, Peer>();
  const read = new Set<string>();
  let status: 'pending' | 'rejected' | 'linked' = 'pending';
  let historyEnded = false;
  let socket: WebSocket | undefined;
  let closed = false;

  async function ask(method: string, path: string, body?: object) {
    const headers = { authorization: `Bearer ${session}`, 'content-type': 'application/json' };
    const response = await fetch(url + path, { method, headers, body: body && JSON.stringify(body) });
    if (!response.ok) throw new Error(`${path}: ${response.status}`);
    return response.status === 204 ? undefined : response.json();
  }

  const signerOf = ({ identityKey }: ListedDevice): string => JSON.parse(identityKey).idSign;

  async function devicesOf(user: string) {
    const { devices } = (await ask('GET', `/messages/devices/${user}/bundles`)) as { devices: ListedDevice[] };
    const first = devices.find(({ cert }) => !cert);
    const anchor = first ? signerOf(first) : '';
    return { anchor, devices: devices.filter((one) => one === first || isCertified(anchor, signerOf(one), one.cert)) };
  }

  const peerOf = (device: string): Peer => {
    const peer = peers.get(device) ?? { sessions: new Map() };
    peers.set(device, peer);
    return peer;
  };

  async function writeTo(user: string, device: string, envelope: string) {
    const peer = peerOf(device);
    if (!peer.writing) {
      const bundle = (await ask('POST', `/messages/devices/${user}/${encodeURIComponent(device)}/claim`)) as Bundle;
      // Somebody may have written first while the keys were fetched.
      if (!peer.writing) {
        peer.writing = identity.begin(deviceId, device, bundle);
        peer.sessions.set(peer.writing.header?.ek ?? '', peer.writing.session);
      }
    }
    const { session: chain, header } = peer.writing;
    const message = { ...chain.encrypt(userId, envelope), x3dh: header, fromDevice: deviceId, srcDevice: deviceId };
    while (socket?.readyState !== WebSocket.OPEN && !closed) await wait(10);
    socket?.send(JSON.stringify({ type: 'send', to: user, toDevice: device, ciphertext: JSON.stringify(message) }));
  }

  /** Sends an envelope to all devices of a person, whatever it is. */
  async function say(to: string, envelope: string) {
    const { devices } = await devicesOf(to);
    await Promise.all(devices.map((device) => writeTo(to, device.deviceId, envelope)));
  }

  /** Says something to the account's other devices. */
  async function tellOthers(envelope: string) {
    const { devices } = await devicesOf(userId);
    const others = devices.filter((device) => device.deviceId !== deviceId);
    await Promise.all(others.map((device) => writeTo(userId, device.deviceId, envelope)));
  }

  function open(message: Message): Envelope | undefined {
    const { x3dh, fromDevice = '' } = message;
    const peer = peerOf(fromDevice);
    const known = x3dh && peer.sessions.get(x3dh.ek);
    const fresh = x3dh && !known ? [identity.answer(deviceId, fromDevice, x3dh)] : [];
    for (const chain of known ? [known] : x3dh ? fresh : peer.sessions.values()) {
      const text = chain.decrypt(message);
      if (text === undefined) continue;
      if (x3dh) peer.sessions.set(x3dh.ek, chain);
      const envelope = JSON.parse(text);
      // Where both sides began at once, the one with the smaller name goes on waiting for its answer.
      const waits = peer.writing?.header && peer.writing.session !== chain && deviceId < fromDevice;
      if (!waits || envelope.k === 'ignore') peer.writing = { session: chain };
      return envelope;
    }
    return undefined;
  }

  function keepText(from: string, to: string, envelope: Envelope) {
    if (envelope.k !== 'm' || seen.has(envelope.id)) return;
    seen.add(envelope.id);
    texts.push({ from, to, text: envelope.body });
  }

  function take(from: string, envelope: Envelope) {
    if (envelope.k === 'm') return keepText(from, userId, envelope);
    if (from !== userId) return;
    if (envelope.k === 'sync') return keepText(userId, envelope.to, JSON.parse(envelope.m));
    if (envelope.k !== 'acct') return;
    const { t, to, out, m, gid, sender } = envelope;
    if (t === 'contact') contacts.push(envelope.c);
    else if (t === 'gmeta') groups.push(envelope.g);
    else if (t === 'm') keepText(out ? userId : to, out ? to : userId, JSON.parse(m));
    else if (t === 'gm') keepText(out ? userId : sender, gid, JSON.parse(m));
    else if (t === 'done') historyEnded = true;
  }

  function connect() {
    if (closed) return;
    const address = `${url.replace(/^http/, 'ws')}/relay?token=${session}&device=${encodeURIComponent(deviceId)}`;
    const present = new WebSocket(address);
    socket = present;
    present.on('error', () => present.terminate());
    present.on('close', () => wait(reconnectPause).then(connect));
    present.on('message', (data) => {
      const frame = JSON.parse(String(data));
      if (frame.type !== 'message') return;
      if (!read.has(frame.id)) {
        read.add(frame.id);
        const envelope = open(JSON.parse(frame.ciphertext));
        if (envelope) {
          envelopes.push(envelope);
          take(frame.src, envelope);
        }
      }
      present.send(JSON.stringify({ type: 'recv', id: frame.id }));
    });
  }

  async function untilAnswered() {
    while (!closed && status === 'pending') {
      const path = `/messages/devices/link-request/status?deviceId=${encodeURIComponent(deviceId)}`;
      const link = (await ask('GET', path)) as { status: string; cert?: string };
      if (link.status === 'rejected') status = 'rejected';
      if (link.status === 'approved') {
        await ask('POST', '/messages/devices/keys', {
          deviceId,
          platform,
          label,
          cert: link.cert,
          ...identity.bundle(),
        });
        status = 'linked';
        connect();
        return;
      }
      await wait(approvalPause, undefined, { ref: false });
    }
  }

  await ask('POST', '/messages/devices/link-request', {
    deviceId,
    platform,
    label,
    identityKey: identity.identityKey,
  });
  const answered = untilAnswered();
  answered.catch(() => {});

  return {
    deviceId,
    userId,
    texts,
    /** All that it received, in the order in which it came. */
    envelopes,
    /** Done when the request was approved or rejected. */
    answered,

    /** What the device's own screen shows: the code while it asks, and then what it has. */
    async screen() {
      const { anchor } = await devicesOf(userId);
      const code = status === 'pending' && anchor ? linkCode(anchor, identity.signer, now()) : undefined;
      return { deviceId, status, code, texts, contacts, groups, historyEnded };
    },

    async write(to: string, text: string) {
      const envelope = JSON.stringify({ k: 'm', id: randomUUID(), body: text });
      const copy = JSON.stringify({ k: 'sync', to, m: envelope, ts: now() });
      await Promise.all([say(to, envelope), tellOthers(copy)]);
    },

    say,

    tellOthers,

    close() {
      closed = true;
      socket?.close();
    },
  };
}
