import { ignoreFailure } from '#/base/inBackground';
import { ERR_SELF_REGISTRY_UNREADABLE } from '../deviceListWait';
import { createIdentityEngine, type NativeIdentityEngine } from './identity';
import { Contacts } from './manager/contacts';
import { Decryptor, type InboundResult } from './manager/decryptor';
import type { DeviceFindings } from './manager/deviceFindings';
import { DeviceRegistry } from './manager/deviceRegistry';
import { errorText } from './manager/diagnostics';
import { Encryptor } from './manager/encryptor';
import { Install } from './manager/install';
import { Linking } from './manager/linking';
import { PinStore } from './manager/pinStore';
import { type DeviceMeta, PreKeys } from './manager/preKeys';
import { SelfHeal } from './manager/selfHeal';
import { SenderCheck } from './manager/senderCheck';
import type { CryptoServices } from './manager/services';
import { SessionStore } from './manager/sessionStore';

const SCHEMA = 'e2e-v1';
const LONGEST_PAUSE_MS = 30000;

/**
 * The end-to-end encryption of one account on this install. It joins the parts of `manager/`, each of which is the only
 * one to change its own state, and starts them before the first operation.
 */
export class CryptoManager {
  readonly engine: NativeIdentityEngine;
  readonly sessions: SessionStore;
  readonly pins: PinStore;

  private readonly install: Install;
  private readonly contacts: Contacts;
  private readonly preKeys: PreKeys;
  private readonly encryptor: Encryptor;
  private readonly decryptor: Decryptor;
  private readonly selfHeal: SelfHeal;
  private readonly linking: Linking;

  private initPromise: Promise<void> | null = null;
  private ready = false;
  /** Whether this start made a new identity, so that messages for the one before can never be read. */
  private isFreshIdentity = false;

  constructor(sessionToken: string, userId: string, services: CryptoServices) {
    const install = new Install(sessionToken, userId, services);
    const engine = createIdentityEngine(userId, install.records);
    const registry = new DeviceRegistry(install, engine);
    const sessions = new SessionStore(install);
    const pins = new PinStore(install, registry, sessions);
    const contacts = new Contacts(install, registry, pins);
    const preKeys = new PreKeys(install, engine, registry);
    const encryptor = new Encryptor(install, engine, contacts, pins, sessions);
    const senderCheck = new SenderCheck(install, engine, registry, pins, sessions, preKeys);
    const selfHeal = new SelfHeal(install, engine, pins, sessions, encryptor);
    this.install = install;
    this.engine = engine;
    this.sessions = sessions;
    this.pins = pins;
    this.contacts = contacts;
    this.preKeys = preKeys;
    this.encryptor = encryptor;
    this.selfHeal = selfHeal;
    this.decryptor = new Decryptor(install, engine, pins, sessions, preKeys, senderCheck, selfHeal);
    this.linking = new Linking(install, engine, contacts, pins, sessions, preKeys);
  }

  /** This install's id: the user id and the beginning of the first signing key that it ever had. */
  get myDeviceId() {
    return this.install.deviceId;
  }

  setDeviceMeta(meta: DeviceMeta) {
    this.preKeys.meta = meta;
  }

  myIdSignPub = () => this.run(() => this.engine.idSignPub());
  publish = () => this.run(() => this.preKeys.publish());
  registerThisDevice = (cert?: string, meta?: DeviceMeta) =>
    this.run(() => this.preKeys.registerThisDevice(cert, meta));
  registerAtFirstStart = () => this.run(() => this.preKeys.registerAtFirstStart());
  replenishDeviceKeys = () => this.run(() => this.preKeys.replenishDeviceKeys());

  ensurePeersHeld = (peers: string[], findings?: DeviceFindings) =>
    this.run(() => this.contacts.ensurePeersHeld(peers, findings));
  storedKeyIs = (peer: string, key: string) => this.run(() => this.pins.storedKeyIs(peer, key));
  legacyChanges = () => this.run(() => this.pins.legacyChanges());
  settleLegacyChanges = (told: string[]) => this.run(() => this.pins.settleLegacyChanges(told));
  /** Fails while this device is signed out, which holds messages back. */
  async ensureSelfSync() {
    if (this.install.isRevoked) throw new Error(ERR_SELF_REGISTRY_UNREADABLE);
  }

  encryptTo = (user: string, text: string) => this.run(() => this.encryptor.encryptTo(user, text));
  encryptToDevices = (to: string, text: string, ownCopy?: string, findings?: DeviceFindings, served?: string[]) =>
    this.run(() => this.encryptor.encryptToDevices(to, text, ownCopy, findings, served));
  encryptToAll = async (to: string, text: string, ownCopy?: string, findings?: DeviceFindings) =>
    (await this.encryptToDevices(to, text, ownCopy, findings)).frames;
  encryptToMyDevice = (device: string, text: string, findings?: DeviceFindings) =>
    this.run(() => this.encryptor.encryptToMyDevice(device, text, findings));
  syncToMyDevices = (text: string) => this.encryptToAll(this.install.userId, text);
  renewSessions = (peer: string) => this.run(() => this.selfHeal.renew(peer));
  deleteSession = (peer: string) => this.run(() => this.sessions.deletePeer(peer));

  pendingLinks = () => this.run(() => this.linking.pendingLinks());
  approveLink = (device: string, code: string, key: string) =>
    this.run(() => this.linking.approveLink(device, code, key));
  rejectLink = (device: string) => this.run(() => this.linking.rejectLink(device));
  linkedDevices = () => this.run(() => this.linking.linkedDevices());
  removeLinkedDevice = (device: string) => this.run(() => this.linking.removeLinkedDevice(device));
  myLinkCode = () => this.run(() => this.linking.myLinkCode());
  linkStatus = () => this.run(() => this.linking.linkStatus());
  safetyNumber = (peer: string) => this.run(() => this.linking.safetyNumber(peer));

  reportRateLimited: Install['reportRateLimited'] = (...report) => this.install.reportRateLimited(...report);

  /** What a frame of the relay holds, which the relay took at `sentAt`. Never fails. */
  async onCiphertext(
    ciphertext: string,
    relaySender?: string,
    findings?: DeviceFindings,
    sentAt?: number,
  ): Promise<InboundResult> {
    try {
      await this.ensureInit();
    } catch (error) {
      if (!this.install.isClosed) this.install.report('crypto_init_failed_receive', { err: errorText(error) }, true);
      return null;
    }
    const result = await this.decryptor.onCiphertext(ciphertext, relaySender, findings, this.isFreshIdentity, sentAt);
    return this.install.isClosed ? null : result;
  }

  /** Forgets every key, session and pin. The new identity is made known in the background; nothing waits for that. */
  async wipe() {
    await this.initPromise?.catch(ignoreFailure);
    this.ready = false;
    this.isFreshIdentity = false;
    this.install.deviceId = '';
    await Promise.allSettled([this.engine.wipe(), ...this.clear()]);
    this.announce();
  }

  /** Stops all writes and requests, because another manager takes over. Operations under way fail. */
  close() {
    this.install.close();
  }

  async ensureInit() {
    this.install.checkOpen();
    while (!this.ready) {
      this.initPromise ??= this.doInit().finally(() => {
        this.initPromise = null;
      });
      await this.initPromise;
    }
  }

  private async run<Result>(operation: () => Result): Promise<Awaited<Result>> {
    await this.ensureInit();
    const result = await operation();
    this.install.checkOpen();
    return result;
  }

  private async doInit() {
    const { engine, install } = this;
    const { records, userId } = install;
    const schemaName = `crypto.schema.${userId}` as const;
    if ((await records.loadPlain(schemaName)) !== SCHEMA) {
      await Promise.all([engine.reset(), ...this.clear()]);
      await records.savePlain(schemaName, SCHEMA);
    }
    const { freshIdentity } = await engine.load();
    this.isFreshIdentity ||= freshIdentity;
    await Promise.all([
      this.sessions.load(),
      this.pins.load(),
      this.linking.load(),
      this.preKeys.load(this.isFreshIdentity),
    ]);

    const idName = `crypto.deviceId.${userId}` as const;
    const stored = await records.loadPlain<string>(idName);
    const deviceId = stored || `${userId}.${engine.deviceSuffix()}`;
    if (!stored) await records.savePlain(idName, deviceId);
    install.deviceId = deviceId;
    this.ready = true;
  }

  private clear() {
    const { records, userId } = this.install;
    const parts = [this.sessions, this.pins, this.linking, this.preKeys];
    return [...parts.map((part) => part.clear()), records.savePlain(`crypto.multiDevice.${userId}`, null)];
  }

  /** Publishes the new keys. Until then peers encrypt for the old ones. */
  private async announce() {
    for (const step of [this.publish, this.registerAtFirstStart]) {
      for (let pause = 1000; !this.install.isClosed; pause = Math.min(2 * pause, LONGEST_PAUSE_MS)) {
        try {
          await step();
          break;
        } catch {
          await this.install.clock.wait(pause);
        }
      }
    }
  }
}
