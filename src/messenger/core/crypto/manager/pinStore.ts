import { ignoreFailure } from '#/base/inBackground';
import type { DeviceFindings } from './deviceFindings';
import { anchorOf, type DeviceEntry, type DeviceRegistry, isAnchor } from './deviceRegistry';
import type { Install } from './install';
import { OwnRecord, sharedWrite } from './ownRecord';
import type { SessionStore } from './sessionStore';

const KEPT_KEYS = 8;

/** The trusted first-device key of a peer. */
export interface TrustPin {
  key: string;
  /** The key came from the peer's device registry, and not from its account bundle or a held session. */
  entry: boolean;
  /** The Diffie-Hellman keys of the peer's devices, by the signing key that each belongs to for good. */
  dh?: Record<string, string>;
  /** A key that the user was told of already: changing to it is not reported again. */
  told?: string;
  /** A key change that an earlier version noted but did not show. */
  next?: { key: string };
  /** Keys of devices that the pinned key has not certified. Each is reported once. */
  unlisted?: string[];
  /** Keys of sessions that were held when the pin moved away from them. */
  stale?: string[];
}

/** A first-device key that claims to be a peer's, and whether it stands in the peer's registry. */
interface Candidate {
  key: string;
  entry: boolean;
}

function without(keys: string[] | undefined, ...gone: (string | undefined)[]) {
  const left = keys?.filter((key) => !gone.includes(key));
  return left?.length ? left : undefined;
}

/** The trusted keys of all peers: the first one seen counts, and every change is told. */
export class PinStore {
  private pins = new Map<string, TrustPin>();
  /** Keys of peers' first devices as an earlier version recorded them. */
  private anchorSeen = new Map<string, string>();
  private readonly pinsRecord;
  private readonly anchorsRecord;
  private readonly persist;

  constructor(
    private readonly install: Install,
    private readonly registry: DeviceRegistry,
    private readonly sessions: SessionStore,
  ) {
    const { records, userId } = install;
    this.pinsRecord = new OwnRecord<Record<string, TrustPin>>(records, `crypto.pins.${userId}`, {});
    this.anchorsRecord = new OwnRecord<Record<string, string>>(records, `crypto.anchors.${userId}`, {});
    this.persist = sharedWrite(() => this.pinsRecord.save(Object.fromEntries(this.pins)));
  }

  async load() {
    const [pins, anchors] = await Promise.all([this.pinsRecord.load(), this.anchorsRecord.load()]);
    this.pins = new Map(Object.entries(pins ?? {}));
    this.anchorSeen = new Map(Object.entries(anchors ?? {}));
  }

  async clear() {
    this.pins.clear();
    this.anchorSeen.clear();
    await Promise.all([this.pinsRecord.clear(), this.anchorsRecord.clear()]);
  }

  get(peer: string): Readonly<TrustPin> | undefined {
    return this.pins.get(peer);
  }

  get size() {
    return this.pins.size;
  }

  /** Whether the peer's key once came from its device registry. */
  hadEntry(peer: string): boolean {
    return this.pins.get(peer)?.entry === true;
  }

  /** Stores the pins. A failed write is repeated with the next change. */
  keep() {
    this.persist().catch(ignoreFailure);
  }

  /** The first key seen of a peer is trusted, unless sessions from before there were pins say otherwise. */
  private pinFor(peer: string, candidate?: Candidate, list?: DeviceEntry[]) {
    const held = this.pins.get(peer);
    if (held) return held;
    const key = this.firstKey(peer, candidate, list);
    if (!key) return undefined;
    const pin: TrustPin = { key, entry: candidate?.entry === true && candidate.key === key };
    this.pins.set(peer, pin);
    this.keep();
    return pin;
  }

  private firstKey(peer: string, candidate?: Candidate, list: DeviceEntry[] = []) {
    const seen = this.anchorSeen.get(peer);
    if (seen) return seen;
    const { keys, accountKey } = this.sessions.signersOf(peer);
    if (!candidate || keys.length === 0) return candidate?.key;
    const vouched = list.some((entry) => keys.includes(entry.idSign) && this.registry.certifies(candidate.key, entry));
    if (keys.includes(candidate.key) || (candidate.entry && vouched)) return candidate.key;
    return accountKey ?? keys[0];
  }

  /** Moves the pin to another key. The user is told, unless that was done before. */
  followKey(peer: string, candidate: Candidate, list: DeviceEntry[] = [], findings?: DeviceFindings) {
    if (peer === this.install.userId) return;
    const pin = this.pinFor(peer, candidate, list);
    if (!pin) return;
    const { told } = pin;
    delete pin.told;
    const isSameKey = candidate.key === pin.key;
    // An account bundle never overrules the registry.
    if (isSameKey || (pin.entry && !candidate.entry)) {
      const confirmed = isSameKey && candidate.entry && !pin.entry;
      if (confirmed) pin.entry = true;
      if (confirmed || told !== undefined) this.keep();
      return;
    }

    // Its owner wrote before the registry had the key, and no words were compared since.
    const names = [candidate.key, list.find(({ idSign }) => idSign === candidate.key)?.idDh];
    const isTold = told === candidate.key || pin.unlisted?.some((key) => names.includes(key));
    pin.key = candidate.key;
    pin.entry ||= candidate.entry;
    delete pin.dh;
    pin.unlisted = without(pin.unlisted, ...names);
    const vouched = (key: string) =>
      names.includes(key) || list.some((entry) => entry.idSign === key && this.registry.certifies(pin.key, entry));
    const held = new Set(this.sessions.signersOf(peer).keys);
    const left = [...held].filter((key) => !vouched(key) && !pin.unlisted?.includes(key));
    pin.stale = left.length > 0 ? left.slice(-KEPT_KEYS) : undefined;
    this.keep();
    this.install.reportRateLimited('peer_identity_changed', 'peer');
    if (!isTold) this.install.tellIdentityChanged(peer, findings);
  }

  followAccountKey(peer: string, key: string) {
    this.followKey(peer, { key, entry: false });
  }

  /** Pins the Diffie-Hellman key that a signing key has signed, so that the pair cannot be mixed with other keys. */
  noteDhKey(peer: string, key: string, dh: string) {
    const pin = this.pins.get(peer);
    if (!pin || pin.unlisted?.includes(key) || pin.dh?.[key] === dh) return;
    pin.dh = { ...pin.dh, [key]: dh };
    this.keep();
  }

  /**
   * Holds the key of a handshake against the sender's pin. Gives the key when the pinned one does not vouch for it and
   * the user was not told so yet.
   */
  checkSender(peer: string, key: string, list: DeviceEntry[] | null, findings?: DeviceFindings): string | undefined {
    const entries = list ?? [];
    const own = entries.filter((entry) => entry.idSign === key);
    const isAccountOnly = list?.length === 0;
    if (!this.pins.has(peer)) {
      const anchor =
        entries.filter(isAnchor).find(({ idSign }) => own.some((entry) => this.registry.vouches(idSign, entry))) ??
        anchorOf(entries);
      const accountKey = list ? { key, entry: false } : undefined;
      this.pinFor(peer, anchor ? { key: anchor.idSign, entry: true } : accountKey, entries);
    }
    const pin = this.pins.get(peer);
    if (!pin) return undefined;

    const anchor = anchorOf(entries, pin.key);
    if (anchor) this.followKey(peer, { key: anchor.idSign, entry: true }, entries, findings);
    else if (isAccountOnly && !pin.entry) this.followKey(peer, { key, entry: false }, entries, findings);

    const isVouched = key === pin.key || own.some((entry) => this.registry.certifies(pin.key, entry));
    return isVouched || pin.unlisted?.includes(key) ? undefined : key;
  }

  /** The caller stores the pins, after the sessions. */
  noteUnlisted(peer: string, key: string, findings?: DeviceFindings) {
    const pin = this.pins.get(peer);
    if (!pin || pin.unlisted?.includes(key)) return;
    pin.unlisted = [...(pin.unlisted ?? []), key].slice(-KEPT_KEYS);
    pin.stale = without(pin.stale, key);
    this.install.reportRateLimited('peer_unlisted_device', 'peer');
    this.install.tellIdentityChanged(peer, findings);
  }

  /**
   * Whether this is the key that the user compared; then there is nothing left to tell of it. A device for which the key
   * does not vouch is told of again when it writes next, so that nobody takes it for the person whose words were right.
   */
  storedKeyIs(peer: string, key: string): boolean {
    const pin = this.pins.get(peer);
    if (!key || pin?.key !== key) return false;
    const { told, unlisted = [] } = pin;
    if (told === undefined && unlisted.length === 0) return true;
    delete pin.told;
    delete pin.unlisted;
    if (unlisted.length > 0) pin.stale = [...(pin.stale ?? []), ...unlisted].slice(-KEPT_KEYS);
    this.keep();
    return true;
  }

  /** Peers whose key changed under an earlier version that did not tell. */
  legacyChanges(): string[] {
    return [...this.pins].filter(([, pin]) => pin.next).map(([peer]) => peer);
  }

  async settleLegacyChanges(told: string[]) {
    const pending = this.legacyChanges();
    for (const peer of pending) {
      const pin = this.pins.get(peer);
      if (told.includes(peer) && pin?.next) pin.told = pin.next.key;
      delete pin?.next;
    }
    if (pending.length > 0) await this.persist();
  }
}
