import { fields, textField } from '../body.ts';
import type { Clock } from '../clock.ts';
import { type Call, type Routes, refuse } from '../http.ts';
import type { Accounts } from './accounts.ts';

/** Public keys as their owner posted them, with one-time keys that are each handed out once. */
interface Shelf {
  identityKey: string;
  signedPreKey: string;
  oneTimeKeys: Map<number, string>;
  /** The one-time keys that are used up. Their owner may upload them again; they are then ignored. */
  handedOut: Set<number>;
}

interface Device extends Shelf {
  deviceId: string;
  /** Empty for a first device. */
  cert: string;
  platform: string;
  label: string;
  addedAt: number;
  lastUsedAt: number;
}

interface LinkRequest {
  deviceId: string;
  identityKey: string;
  platform: string;
  label: string;
  status: 'pending' | 'approved' | 'rejected';
  cert?: string;
}

const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null;

/** A key that travels as JSON text inside the JSON body. */
function inner(text: unknown): Record<string, unknown> {
  try {
    const value: unknown = JSON.parse(String(text));
    if (isRecord(value)) return value;
  } catch {
    // Refused below.
  }
  return refuse(400, 'VALIDATION_ERROR', 'A key is malformed.');
}

const signerOf = ({ identityKey }: { identityKey: string }) => inner(identityKey).idSign;

/** Keys of accounts, the registry of their devices, and the requests of new ones to be let in. */
export class Keys {
  private bundles = new Map<string, Shelf>();
  private devices = new Map<string, Map<string, Device>>();
  private links = new Map<string, Map<string, LinkRequest>>();
  /** Devices that were removed or replaced, until they register anew. */
  private revoked = new Set<string>();

  constructor(
    private readonly clock: Clock,
    private readonly accounts: Accounts,
    private readonly onRevoked: (userId: string, deviceId: string) => void,
  ) {}

  reset() {
    this.bundles.clear();
    this.devices.clear();
    this.links.clear();
    this.revoked.clear();
  }

  isRevoked = (deviceId: string) => this.revoked.has(deviceId);
  isRegistered = (userId: string, deviceId: string) => this.devicesOf(userId).has(deviceId);

  noteUse(userId: string, deviceId: string) {
    const device = this.devicesOf(userId).get(deviceId);
    if (device) device.lastUsedAt = this.clock.now();
  }

  private devicesOf(userId: string) {
    return grow(this.devices, userId, () => new Map<string, Device>());
  }

  private linksOf(userId: string) {
    return grow(this.links, userId, () => new Map<string, LinkRequest>());
  }

  private revoke(userId: string, deviceId: string) {
    this.devicesOf(userId).delete(deviceId);
    this.revoked.add(deviceId);
    this.onRevoked(userId, deviceId);
  }

  private register(userId: string, call: Call) {
    const deviceId = textField(call, 'deviceId', 200);
    if (!deviceId.startsWith(`${userId}.`)) refuse(403, 'FORBIDDEN', 'This device belongs to another account.');
    const devices = this.devicesOf(userId);
    const known = devices.get(deviceId);
    const shelf = stock(call, known);
    const cert = String(fields(call).cert ?? '');
    if (cert) {
      const link = this.linksOf(userId).get(deviceId);
      const approved = link?.status === 'approved' && link.cert === cert && signerOf(link) === signerOf(shelf);
      if (!approved) refuse(403, 'NOT_APPROVED', 'This device has not been approved.');
    } else {
      const first = [...devices.values()].find((device) => !device.cert);
      // The old phone is removed, and with it every device that it had approved.
      if (first && signerOf(first) !== signerOf(shelf)) {
        for (const id of [...devices.keys()]) {
          if (id === deviceId) devices.delete(id);
          else this.revoke(userId, id);
        }
      }
    }
    const now = this.clock.now();
    const { platform = '', label = '' } = fields(call);
    const about = { platform: String(platform), label: String(label), addedAt: known?.addedAt ?? now, lastUsedAt: now };
    devices.set(deviceId, { ...shelf, deviceId, cert, ...about });
    this.revoked.delete(deviceId);
  }

  routes(): Routes {
    const { accounts } = this;
    const own = (call: Call, deviceId: string | null | undefined) =>
      this.devicesOf(accounts.caller(call).userId).get(deviceId ?? '') ?? refuse(404, 'NOT_FOUND', 'No such device.');
    const request = (call: Call) =>
      this.linksOf(accounts.caller(call).userId).get(textField(call, 'deviceId')) ??
      refuse(404, 'NOT_FOUND', 'No device has asked for this.');

    return {
      'POST /keys': (call) => {
        const { userId } = accounts.caller(call);
        this.bundles.set(userId, stock(call, this.bundles.get(userId)));
        return {};
      },
      'GET /keys/:id': (call) => {
        accounts.caller(call);
        return handOut(this.bundles.get(call.params.id ?? '') ?? refuse(404, 'NOT_FOUND', 'No keys are published.'));
      },

      'POST /messages/devices/keys': (call) => {
        this.register(accounts.caller(call).userId, call);
        return {};
      },
      'GET /messages/devices/list': (call) => ({
        devices: [...this.devicesOf(accounts.caller(call).userId).values()].map(
          ({ deviceId, platform, label, addedAt, lastUsedAt, cert }) => ({
            deviceId,
            platform,
            label,
            addedAt,
            lastUsedAt,
            cert,
          }),
        ),
      }),
      'DELETE /messages/devices/:device': (call) => {
        this.revoke(accounts.caller(call).userId, own(call, call.params.device).deviceId);
        return {};
      },

      'POST /messages/devices/prekeys': (call) => {
        const device = own(call, textField(call, 'deviceId'));
        for (const [id, text] of oneTimeKeys(call)) device.oneTimeKeys.set(id, text);
        return {};
      },
      'GET /messages/devices/prekeys/count': (call) => ({ count: left(own(call, call.query.get('deviceId'))).length }),

      'POST /messages/devices/link-request': (call) => {
        const deviceId = textField(call, 'deviceId', 200);
        const identityKey = textField(call, 'identityKey');
        inner(identityKey);
        const { platform = '', label = '' } = fields(call);
        const about = { platform: String(platform), label: String(label) };
        this.linksOf(accounts.caller(call).userId).set(deviceId, {
          deviceId,
          identityKey,
          ...about,
          status: 'pending',
        });
        return {};
      },
      'GET /messages/devices/link-requests': (call) => ({
        requests: [...this.linksOf(accounts.caller(call).userId).values()]
          .filter(({ status }) => status === 'pending')
          .map(({ deviceId, platform, label, identityKey }) => ({ deviceId, platform, label, identityKey })),
      }),
      'GET /messages/devices/link-request/status': (call) => {
        const link = this.linksOf(accounts.caller(call).userId).get(call.query.get('deviceId') ?? '');
        return { status: link?.status ?? 'none', cert: link?.cert };
      },
      'POST /messages/devices/approve': (call) => {
        Object.assign(request(call), { status: 'approved', cert: textField(call, 'cert') });
        return {};
      },
      'POST /messages/devices/reject': (call) => {
        request(call).status = 'rejected';
        return {};
      },

      'GET /messages/devices/:id/bundles': (call) => {
        accounts.caller(call);
        const devices = [...this.devicesOf(call.params.id ?? '').values()];
        return {
          devices: devices.map(({ deviceId, identityKey, signedPreKey, cert }) => ({
            deviceId,
            identityKey,
            signedPreKey,
            cert,
          })),
        };
      },
      'POST /messages/devices/:id/:device/claim': (call) => {
        accounts.caller(call);
        const device = this.devicesOf(call.params.id ?? '').get(call.params.device ?? '');
        return handOut(device ?? refuse(404, 'NOT_FOUND', 'No such device.'));
      },
    };
  }
}

function grow<Value>(map: Map<string, Value>, key: string, make: () => Value): Value {
  const value = map.get(key) ?? make();
  map.set(key, value);
  return value;
}

function oneTimeKeys(call: Call): Map<number, string> {
  const { oneTimePreKeys } = fields(call);
  if (!Array.isArray(oneTimePreKeys)) return refuse(400, 'VALIDATION_ERROR', '"oneTimePreKeys" is missing.');
  return new Map(oneTimePreKeys.map((text) => [Number(inner(text).id), String(text)]));
}

/** The keys of a call. What was handed out before stays so, as long as they are the same owner's. */
function stock(call: Call, before: Shelf | undefined): Shelf {
  const identityKey = textField(call, 'identityKey');
  const signedPreKey = textField(call, 'signedPreKey');
  inner(identityKey);
  inner(signedPreKey);
  const handedOut = before?.identityKey === identityKey ? before.handedOut : new Set<number>();
  return { identityKey, signedPreKey, oneTimeKeys: oneTimeKeys(call), handedOut };
}

const left = ({ oneTimeKeys, handedOut }: Shelf) => [...oneTimeKeys].filter(([id]) => !handedOut.has(id));

function handOut(shelf: Shelf) {
  const [id, oneTimePreKey] = left(shelf)[0] ?? [];
  if (id !== undefined) shelf.handedOut.add(id);
  return { identityKey: shelf.identityKey, signedPreKey: shelf.signedPreKey, oneTimePreKey };
}
