/*
 * Provides what the crypto tests run on: a clock moved by hand, repeatable random numbers, a back
 * end in memory and installs that use them. An install builds a real manager on a test phone and
 * the shared back end, and records what the manager reports. Calls of the manager go through a
 * wrapper that notes them, can make them fail and copies what passes, while tests reach the stored
 * state directly. Installs that should be able to write to each other need the same back end.
 */
import type { DeviceRegistration, FetchedBundle, LinkRequest, PublishedBundle } from '../rest';
import { createTestPhone } from '../testing';
import { CryptoManager } from './cryptoManager';
import type { Clock, CryptoRest } from './manager/services';

/** A clock that only moves when it is told to, or when somebody waits. */
export function createTestClock() {
  const clock = {
    time: 1_800_000_000_000,
    now: () => clock.time,
    async wait(ms: number) {
      // Time moves on at once and in full; the timer then gives other pending work a turn, so
      // loops that wait between attempts do not block the test.
      clock.time += ms;
      await new Promise<void>((resolve) => setTimeout(resolve, 0));
    },
  };
  // Checked against the interface but returned with its own type, so that tests can still set the
  // time.
  return clock satisfies Clock;
}

export type TestClock = ReturnType<typeof createTestClock>;

/** The same numbers for the same seed, so that a failure can be played again. */
export function randomFrom(seed: number) {
  let state = seed;
  return (below: number) => {
    // The shift keeps the state a whole number from 0 to 2^32 - 1, so the result is at least 0 and
    // below the limit. Seed 1 gives 1015568748 first, about 0.236 of the range, which makes 1 for
    // a limit of 6.
    state = (Math.imul(state, 1664525) + 1013904223) >>> 0;
    return Math.floor((state / 2 ** 32) * below);
  };
}

/**
 * Keys that were handed out stay in the list and are only marked here, so tests can still see all
 * that was offered.
 */
type Shelf = PublishedBundle & { handedOut: Set<string> };
type Device = DeviceRegistration & Shelf;

/** The keys of all accounts, in memory. A session's token is its user id. */
export function createTestBackEnd() {
  const accounts = new Map<string, Shelf>();
  const registries = new Map<string, Map<string, Device>>();
  const links = new Map<string, (LinkRequest & { user: string; status: string })[]>();
  /** Calls that fail, by name: for good, or as long as the number says. */
  const failing = new Map<string, number>();
  // Names in the order of the calls, including those that were made to fail.
  const calls: string[] = [];

  // Stores the map that it makes, so callers get the live one: what a test clears or changes there
  // is changed for the back end.
  const registry = (user: string) => {
    const held = registries.get(user) ?? new Map<string, Device>();
    registries.set(user, held);
    return held;
  };
  // No operation below adds a link request; a test puts one into this live list.
  const linksOf = (user: string) => {
    const held = links.get(user) ?? [];
    links.set(user, held);
    return held;
  };
  // Publishing again under the same identity keeps the marks, so a key that was claimed is not
  // given out twice. Another identity starts with none.
  const stock = <Keys extends PublishedBundle>(keys: Keys, before?: Shelf) => ({
    ...keys,
    handedOut: before?.identityKey === keys.identityKey ? before.handedOut : new Set<string>(),
  });
  const left = (shelf: Shelf) => shelf.oneTimePreKeys.filter((key) => !shelf.handedOut.has(key));
  // Gives the first key not yet handed out. Once all are gone the bundle still comes, without a
  // one-time key.
  const handOut = (shelf?: Shelf): FetchedBundle => {
    if (!shelf) throw new Error('/keys -> 404');
    const [oneTimePreKey] = left(shelf);
    if (oneTimePreKey) shelf.handedOut.add(oneTimePreKey);
    const { identityKey, signedPreKey } = shelf;
    return { identityKey, signedPreKey, oneTimePreKey };
  };
  // Uploads and counts need a registered device; for others they fail like a missing page.
  const own = (user: string, id: string) => {
    const device = registry(user).get(id);
    if (!device) throw new Error('/devices -> 404');
    return device;
  };

  const operations: CryptoRest = {
    publishKeys: async (me, bundle) => void accounts.set(me, stock(bundle, accounts.get(me))),
    fetchKeys: async (_, user) => handOut(accounts.get(user)),
    // Puts a new object in the place of the old row, so a row that a test took out earlier no
    // longer follows the changes.
    publishDeviceKeys: async (me, device) =>
      void registry(me).set(device.deviceId, stock(device, registry(me).get(device.deviceId))),
    removeDeviceKey: async (me, id) => void registry(me).delete(id),
    // Lists devices without their one-time keys, so that looking uses none up; each has to be
    // claimed.
    listDeviceBundles: async (_, user) => ({
      devices: [...registry(user).values()].map(({ deviceId, identityKey, signedPreKey, cert }) => {
        return { deviceId, identityKey, signedPreKey, cert };
      }),
    }),
    claimDevicePreKey: async (_, user, id) => handOut(registry(user).get(id)),
    uploadDevicePreKeys: async (me, id, keys) => void own(me, id).oneTimePreKeys.push(...keys),
    // Counts what can still be claimed: 10 uploaded and 3 handed out give 7.
    countDevicePreKeys: async (me, id) => ({ count: left(own(me, id)).length }),
    listDevices: async (me) => ({
      devices: [...registry(me).values()].map(({ deviceId, cert }) => {
        return { deviceId, cert, platform: 'android', label: 'Phone', addedAt: 1, lastUsedAt: 2 };
      }),
    }),
    listLinkRequests: async (me) => ({ requests: linksOf(me).filter(({ status }) => status === 'pending') }),
    getLinkStatus: async (me, id) => ({
      status: linksOf(me).find(({ deviceId }) => deviceId === id)?.status ?? 'none',
    }),
    approveLinkReq: async () => {},
    rejectLinkReq: async (me, id) => {
      for (const link of linksOf(me)) if (link.deviceId === id) link.status = 'rejected';
    },
  };

  const rest = Object.fromEntries(
    Object.entries(operations).map(([name, operation]) => [
      name,
      async (...args: unknown[]) => {
        calls.push(name);
        const times = failing.get(name) ?? 0;
        // Fails before the operation runs, so the stored state stays as it was. A count of 2 fails
        // two calls and lets the third through; Infinity never runs down.
        if (times > 0) {
          failing.set(name, times - 1);
          throw new Error(`/${name} -> 503`);
        }
        // Nothing is shared across a wire.
        const copy = <Value>(value: Value): Value => JSON.parse(JSON.stringify(value ?? {}));
        // Arguments and results are both copied, so neither side sees later changes of the other.
        // Fields that are undefined vanish, and an operation without a result gives an empty
        // object, since undefined could not be parsed.
        return copy(await (operation as (...given: unknown[]) => Promise<unknown>)(...copy(args)));
      },
    ]),
  ) as CryptoRest;

  return { rest, calls, failing, registry, linksOf, account: (user: string) => accounts.get(user) };
}

export type TestBackEnd = ReturnType<typeof createTestBackEnd>;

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
  // Belongs to the install and not to one manager, so reports add up over restarts.
  const heard = {
    diagnostics: [] as [name: string, detail: object][],
    changed: [] as unknown[],
    reestablished: [] as string[],
    cleared: 0,
  };
  const start = () => {
    return new CryptoManager(user, user, {
      records: phone.restart(user),
      rest: backEnd.rest,
      clearOutbox: async () => void heard.cleared++,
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
    // Read from the current manager at each access; a caller that destructures the install keeps
    // the value of that moment.
    get id() {
      return install.manager.myDeviceId;
    },
    async restart() {
      // The manager is exchanged before its start is awaited: if that fails, the install already
      // has the new one. The old one is not closed here.
      install.manager = start();
      await install.manager.ensureInit();
    },
    /** What a frame brings to chats that file each text at once. */
    async receive({ ciphertext }: { ciphertext: string }, from: { user: string }, context?: object) {
      // Null and results without a text are passed on as they are. For a text the filing is
      // awaited first, so the manager has been told before the test goes on.
      const result = await install.manager.onCiphertext(ciphertext, from.user, context);
      if (!result || !('text' in result)) return result;
      await result.filed();
      return { peerId: result.peerId, text: result.text };
    },
  };
  return install;
}

export type TestInstall = ReturnType<typeof createTestInstall>;

/** An install that everybody can write to: a first device, or one that the first device has certified. */
export async function createListedInstall(backEnd: TestBackEnd, user: string, options: InstallOptions = {}) {
  const install = createTestInstall(backEnd, user, options);
  const key = await install.manager.myIdSignPub();
  const anchor = options.anchor?.manager;
  // Only a first device publishes the account's keys; a certified one adds just its own row.
  if (!anchor) await install.manager.publish();
  // The anchor signs the identity key of the new device, so that key has to be fetched first.
  // Without an anchor no certificate is passed.
  await install.manager.registerThisDevice(anchor?.engine.signDeviceCert(key));
  return install;
}
