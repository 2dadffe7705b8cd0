/*
 * Keeps accounts, devices and link requests in maps and answers the `CryptoRest` calls from them.
 * Each call made through `rest` is first logged by name, may then fail because of `failing`, and
 * only then reaches its operation, with arguments and result copied through JSON. The returned
 * `registry`, `linksOf` and `account` give the live objects instead, so a test can look into the
 * state or change it directly.
 */
import type { CryptoRest } from '../crypto/manager/services';
import type { DeviceRegistration, FetchedBundle, LinkRequest, PublishedBundle } from '../rest';

/**
 * A key that was given away stays in `oneTimePreKeys` and is only noted in `handedOut`; what is
 * left is the difference between the two.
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
  const calls: string[] = [];

  // Files the new map at once, so that what a caller sets in it is kept. A mere look at an unknown
  // user leaves an empty map behind.
  const registry = (user: string) => {
    const held = registries.get(user) ?? new Map<string, Device>();
    registries.set(user, held);
    return held;
  };
  const linksOf = (user: string) => {
    const held = links.get(user) ?? [];
    links.set(user, held);
    return held;
  };
  // Publishing again under the same identity key keeps the record of keys given away. With a and b
  // published and a handed out, a new bundle of a, b and c leaves b and c. Another identity key
  // starts with an empty record.
  const stock = <Keys extends PublishedBundle>(keys: Keys, before?: Shelf) => ({
    ...keys,
    handedOut: before?.identityKey === keys.identityKey ? before.handedOut : new Set<string>(),
  });
  const left = (shelf: Shelf) => shelf.oneTimePreKeys.filter((key) => !shelf.handedOut.has(key));
  // Gives the first key that is left and notes it, so no two callers get the same one. When none
  // is left the bundle still comes, without a one-time key.
  const handOut = (shelf?: Shelf): FetchedBundle => {
    if (!shelf) throw new Error('/keys -> 404');
    const [oneTimePreKey] = left(shelf);
    if (oneTimePreKey) shelf.handedOut.add(oneTimePreKey);
    const { identityKey, signedPreKey } = shelf;
    return { identityKey, signedPreKey, oneTimePreKey };
  };
  const own = (user: string, id: string) => {
    const device = registry(user).get(id);
    if (!device) throw new Error('/devices -> 404');
    return device;
  };

  const operations: CryptoRest = {
    publishKeys: async (me, bundle) => void accounts.set(me, stock(bundle, accounts.get(me))),
    fetchKeys: async (_, user) => handOut(accounts.get(user)),
    publishDeviceKeys: async (me, device) =>
      void registry(me).set(device.deviceId, stock(device, registry(me).get(device.deviceId))),
    removeDeviceKey: async (me, id) => void registry(me).delete(id),
    // Listing uses up no one-time key; a caller gets one for a single device through
    // `claimDevicePreKey`.
    listDeviceBundles: async (_, user) => ({
      devices: [...registry(user).values()].map(({ deviceId, identityKey, signedPreKey, cert }) => {
        return { deviceId, identityKey, signedPreKey, cert };
      }),
    }),
    claimDevicePreKey: async (_, user, id) => handOut(registry(user).get(id)),
    uploadDevicePreKeys: async (me, id, keys) => void own(me, id).oneTimePreKeys.push(...keys),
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
        // Logged before the check for failure, so `calls` counts failed attempts too.
        calls.push(name);
        const times = failing.get(name) ?? 0;
        if (times > 0) {
          // With 2 set, two calls throw and the third goes through. Infinity less one is still
          // Infinity, which makes a call fail for good.
          failing.set(name, times - 1);
          throw new Error(`/${name} -> 503`);
        }
        // A copy, as a real connection would give.
        const copy = <Value>(value: Value): Value => JSON.parse(JSON.stringify(value ?? {}));
        // An operation without a result gives `{}`, since undefined has no JSON form that could be
        // parsed again.
        return copy(await (operation as (...given: unknown[]) => Promise<unknown>)(...copy(args)));
      },
    ]),
  ) as CryptoRest;

  return { rest, calls, failing, registry, linksOf, account: (user: string) => accounts.get(user) };
}

export type TestBackEnd = ReturnType<typeof createTestBackEnd>;
