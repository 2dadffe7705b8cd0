import { encrypt } from '../crypto/chains';
import { CryptoManager } from '../crypto/cryptoManager';
import { unpackBundle } from '../crypto/handshake';
import type { DeviceFindings } from '../crypto/manager/deviceFindings';
import type { Clock } from '../crypto/manager/services';
import type { TestBackEnd } from './keyServer';
import { createTestPhone } from './phone';

/** A clock that only moves when it is told to, or when somebody waits. */
export function createTestClock() {
  const clock = {
    time: 1_800_000_000_000,
    now: () => clock.time,
    async wait(ms: number) {
      clock.time += ms;
      await new Promise<void>((resolve) => setTimeout(resolve, 0));
    },
  };
  return clock satisfies Clock;
}

type TestClock = ReturnType<typeof createTestClock>;

/** The same numbers for the same seed, so that a failure can be played again. */
export function randomFrom(seed: number) {
  let state = seed;
  return (below: number) => {
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return Math.floor((state / 2 ** 32) * below);
  };
}

interface InstallOptions {
  clock?: TestClock;
  phone?: ReturnType<typeof createTestPhone>;
  /** The first device of the account, where this one is to be certified by it. */
  anchor?: TestInstall;
}

/** One install of one person, with what its manager reported. */
export function createTestInstall(
  backEnd: TestBackEnd,
  user: string,
  { clock = createTestClock(), phone = createTestPhone() }: InstallOptions = {},
) {
  const heard = {
    diagnostics: [] as [name: string, detail: object][],
    changed: [] as unknown[],
    reestablished: [] as string[],
  };
  const start = () => {
    return new CryptoManager(user, user, {
      records: phone.restart(user),
      rest: backEnd.rest,
      clock,
      onDiagnostic: (name, detail) => heard.diagnostics.push([name, detail]),
      onIdentityChanged: (...told) => heard.changed.push(told),
      onSessionReestablished: (peer) => heard.reestablished.push(peer),
    });
  };
  const install = {
    user,
    clock,
    phone,
    heard,
    manager: start(),
    get id() {
      return install.manager.myDeviceId;
    },
    async restart() {
      install.manager = start();
      await install.manager.ensureInit();
    },
    /** What a frame brings to chats that file each text at once. */
    async receive(
      { ciphertext, sentAt }: { ciphertext: string; sentAt?: number },
      from: { user: string },
      findings?: DeviceFindings,
    ) {
      const result = await install.manager.onCiphertext(ciphertext, from.user, findings, sentAt);
      if (!result || !('text' in result)) return result;
      await result.filed();
      return { peerId: result.peerId, text: result.text };
    },
  };
  return install;
}

export type TestInstall = ReturnType<typeof createTestInstall>;

interface Forgery {
  /** The device in whose name it is written. */
  as: { user: string; id: string };
  /** The signing key that it claims; otherwise the writer's own. */
  idSign?: string;
  text?: string;
}

/** A first message written with the keys of `writer`, whatever name and signing key it claims. */
export async function forgeHandshake(writer: TestInstall, target: TestInstall, { as, idSign, text = 'hi' }: Forgery) {
  await Promise.all([writer.manager.ensureInit(), target.manager.ensureInit()]);
  const { oneTimePreKeys, ...bundle } = target.manager.engine.packBundle();
  const { session, header } = writer.manager.engine.initiate(as.id, target.id, unpackBundle(bundle));
  const message = encrypt(session, as.user, text, idSign ? { ...header, idSign } : header);
  return { ciphertext: JSON.stringify({ ...message, fromDevice: as.id, srcDevice: as.id }) };
}

/** An install that everybody can write to: a first device, or one that the first device has certified. */
export async function createListedInstall(backEnd: TestBackEnd, user: string, options: InstallOptions = {}) {
  const install = createTestInstall(backEnd, user, options);
  const key = await install.manager.myIdSignPub();
  const anchor = options.anchor?.manager;
  if (!anchor) await install.manager.publish();
  await install.manager.registerThisDevice(anchor?.engine.signDeviceCert(key));
  return install;
}
