import type { AccountRecords } from '../recordStore';
import { createIdentityEngine, type NativeIdentityEngine } from './identity';
import { createRateLimit, type Details, errorText, type Scope } from './manager/diagnostics';
import * as linking from './manager/linking';
import * as pins from './manager/pins';
import * as preKeys from './manager/preKeys';
import { type InboundResult, onCiphertext } from './manager/receive';
import { type PreKeyPoolRecord, recordNames, type SessionRecord, sharedWrite, type TrustPin } from './manager/records';
import { createCertCheck, type DeviceEntry } from './manager/registry';
import { type CryptoRest, type CryptoServices, systemClock } from './manager/services';
import * as sessions from './manager/sessions';

const schema = 'e2e-v1';
const longestPause = 30000;

/**
 * The end-to-end encryption of one account on this install. This file holds its state, its start and its end; what it
 * can do stands in the files of `manager/`, which all work on the one object.
 */
export class CryptoManager {
  sessions = new Map<string, SessionRecord>();
  /** Messages of a route that could not be opened since one last was, and when a new session was last tried. */
  failures = new Map<string, number>();
  lastReestablish = new Map<string, number>();
  /** Keys of the messages whose texts the chats are filing. */
  filing = new Set<string>();
  ownRegistry: { at: number; devices: DeviceEntry[] } | null = null;
  /** Whether this start made a new identity, so that messages for the one before can never be read. */
  freshIdentity = false;
  deviceId = '';
  deviceMeta: preKeys.DeviceMeta = {};
  /** Keys of peers' first devices as an earlier version recorded them. */
  anchorSeen = new Map<string, string>();
  pins = new Map<string, TrustPin>();
  ownFirst: string | null = null;
  linkAsked: string | null = null;
  pools: PreKeyPoolRecord | null = null;

  readonly engine: NativeIdentityEngine;
  readonly records: AccountRecords;
  readonly rest: CryptoRest;
  readonly clock;
  readonly names;
  readonly checkCert = createCertCheck();
  readonly reportRateLimited: (name: string, scope: Scope, extra?: Details) => void;

  private initPromise: Promise<void> | null = null;
  private ready = false;
  /** Set once the stored records are to be forgotten, even where the phone failed to clear them. */
  private startEmpty = false;
  private closed = false;
  private readonly work = new Map<string, Promise<unknown>>();

  constructor(
    readonly sessionToken: string,
    readonly myUserId: string,
    private readonly services: CryptoServices,
  ) {
    this.records = services.records;
    this.rest = services.rest;
    this.clock = services.clock ?? systemClock;
    this.names = recordNames(myUserId);
    this.engine = createIdentityEngine(myUserId, this.records);
    this.reportRateLimited = createRateLimit(this.clock, (name, detail) => this.report(name, detail));
  }

  /** This install's id: the user id and the beginning of the first signing key that it ever had. */
  get myDeviceId() {
    return this.deviceId;
  }

  setDeviceMeta(meta: preKeys.DeviceMeta) {
    this.deviceMeta = meta;
  }

  myIdSignPub = this.started((m) => m.engine.idSignPub());
  publish = this.started(preKeys.publish);
  registerThisDevice = this.started(preKeys.registerThisDevice);
  registerAtFirstStart = this.started(preKeys.registerAtFirstStart);
  replenishDeviceKeys = this.started(preKeys.replenishDeviceKeys);

  ensurePeersHeld = this.started(pins.ensurePeersHeld);
  storedKeyIs = this.started(pins.storedKeyIs);
  legacyChanges = this.started(pins.legacyChanges);
  settleLegacyChanges = this.started(pins.settleLegacyChanges);
  /** This install publishes the account's keys itself, so nothing of its own can keep it from sending. */
  async ensureSelfSync() {}

  encryptTo = this.started(sessions.encryptTo);
  encryptToAll = this.started(sessions.encryptToAll);
  encryptToMyDevice = this.started(sessions.encryptToMyDevice);
  syncToMyDevices = this.started(sessions.syncToMyDevices);
  deleteSession = this.started(sessions.deleteSession);

  pendingLinks = this.started(linking.pendingLinks);
  approveLink = this.started(linking.approveLink);
  rejectLink = this.started((m, device: string) => m.rest.rejectLinkReq(m.sessionToken, device).then(() => {}));
  linkedDevices = this.started(linking.linkedDevices);
  removeLinkedDevice = this.started((m, device: string) =>
    m.rest.removeDeviceKey(m.sessionToken, device).then(() => {}),
  );
  myLinkCode = this.started(linking.myLinkCode);
  linkStatus = this.started(linking.linkStatus);
  safetyNumber = this.started(linking.safetyNumber);

  /** What a frame of the relay holds. Never fails. */
  async onCiphertext(ciphertext: string, relaySender?: string, context?: object): Promise<InboundResult> {
    try {
      await this.ensureInit();
    } catch (error) {
      this.report('crypto_init_failed_receive', { err: errorText(error) }, true);
      return null;
    }
    return onCiphertext(this, ciphertext, relaySender, context);
  }

  /** Forgets every key, session and pin. The new identity is made known in the background; nothing waits for that. */
  async wipe() {
    await this.initPromise?.catch(() => {});
    this.ready = false;
    this.startEmpty = true;
    this.deviceId = '';
    this.freshIdentity = false;
    for (const held of [this.sessions, this.failures, this.lastReestablish, this.filing, this.anchorSeen, this.pins]) {
      held.clear();
    }
    this.ownFirst = null;
    this.linkAsked = null;
    this.pools = null;
    await Promise.allSettled([this.engine.wipe(), ...this.clearRecords(), this.services.clearOutbox()]);
    this.announce();
  }

  /** Ends what still runs in the background; another manager takes over. */
  close() {
    this.closed = true;
    this.records.close();
  }

  async ensureInit() {
    while (!this.ready) {
      this.initPromise ??= this.doInit().finally(() => {
        this.initPromise = null;
      });
      await this.initPromise;
    }
  }

  private async doInit() {
    const { records, names } = this;
    if ((await records.loadPlain(names.schemaKey)) !== schema) {
      this.startEmpty = true;
      await Promise.all([this.engine.reset(), ...this.clearRecords()]);
      await records.savePlain(names.schemaKey, schema);
    }
    const { freshIdentity } = await this.engine.load();
    this.freshIdentity ||= freshIdentity;

    const held = async <Value>(name: string) => (this.startEmpty ? null : records.loadSecure<Value>(name));
    const heldMap = async <Value>(name: string) =>
      new Map(Object.entries((await held<Record<string, Value>>(name)) ?? {}));
    this.sessions = await heldMap<SessionRecord>(names.sessKey);
    this.anchorSeen = await heldMap<string>(names.anchorsKey);
    this.pins = await heldMap<TrustPin>(names.pinsKey);
    this.ownFirst = await held<string>(names.ownFirstKeyName);
    this.linkAsked = await held<string>(names.linkAskedName);

    const pools = await records.loadPlain<PreKeyPoolRecord>(names.poolsKey);
    this.pools = typeof pools?.floor === 'number' ? pools : null;
    if (this.freshIdentity) {
      this.pools = { floor: 0, deviceRow: false };
      this.keepPools();
    }

    this.deviceId = (await records.loadPlain<string>(names.deviceIdKey)) || '';
    if (!this.deviceId) {
      this.deviceId = `${this.myUserId}.${this.engine.deviceSuffix()}`;
      await records.savePlain(names.deviceIdKey, this.deviceId);
    }
    this.ready = true;
  }

  private clearRecords() {
    const { records, names } = this;
    return [
      records.saveSecure(names.sessKey, {}),
      records.saveSecure(names.anchorsKey, {}),
      records.saveSecure(names.pinsKey, {}),
      records.saveSecure(names.ownFirstKeyName, null),
      records.saveSecure(names.linkAskedName, null),
      records.savePlain(names.multiDeviceKey, null),
      records.savePlain(names.poolsKey, null),
    ];
  }

  /** Until this has succeeded, peers go on writing to keys that are gone. */
  private async announce() {
    for (const step of [this.publish, this.registerAtFirstStart]) {
      for (let pause = 1000; !this.closed; pause = Math.min(2 * pause, longestPause)) {
        try {
          await step();
          break;
        } catch {
          await this.clock.wait(pause);
        }
      }
    }
  }

  persistSessions = sharedWrite(() => this.records.saveSecure(this.names.sessKey, Object.fromEntries(this.sessions)));
  persistPins = sharedWrite(() => this.records.saveSecure(this.names.pinsKey, Object.fromEntries(this.pins)));

  /** Memory is the truth here, and the next write holds whatever this one does not. */
  keepPins() {
    this.persistPins().catch(() => {});
  }

  keepPools() {
    this.records.savePlain(this.names.poolsKey, this.pools).catch(() => {});
  }

  report(name: string, detail: Details, urgent?: boolean) {
    tell(() => this.services.onDiagnostic?.(name, detail, urgent));
  }

  tellIdentityChanged(peer: string, context?: object) {
    tell(() => this.services.onIdentityChanged?.(peer, context));
  }

  tellReestablished(peer: string) {
    tell(() => this.services.onSessionReestablished?.(peer));
  }

  /** Work of this name that is under way. */
  pending<Result>(name: string) {
    return this.work.get(name) as Promise<Result> | undefined;
  }

  /** Everybody who asks for work that is under way shares it. */
  once<Result>(name: string, start: () => Promise<Result>): Promise<Result> {
    const underWay = this.pending<Result>(name);
    if (underWay) return underWay;
    const work = start().finally(() => this.work.delete(name));
    this.work.set(name, work);
    return work;
  }

  private started<Args extends unknown[], Result>(operation: (m: CryptoManager, ...args: Args) => Result) {
    return async (...args: Args): Promise<Awaited<Result>> => {
      await this.ensureInit();
      return await operation(this, ...args);
    };
  }
}

/** A listener's failure is its own: it must not cost the message that was being worked on. */
function tell(listener: () => void) {
  try {
    listener();
  } catch (error) {
    console.error('[crypto] a listener failed:', errorText(error));
  }
}
