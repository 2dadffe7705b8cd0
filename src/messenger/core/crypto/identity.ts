import { ignoreFailure } from '#/base/inBackground';
import { bytesToHex, ed25519KeyPair, ed25519Sign, hexToBytes, x25519KeyPair } from '#/platform/crypto';
import type { KeyPair } from '#/platform/crypto.types';
import type { AccountRecords } from '../recordStore';
import { signDeviceCert } from './certificates';
import { joinBytes } from './derive';
import { type HandshakeHeader, type Identity, initiate, type PeerBundle, packBundle, respond } from './handshake';

export type Parity = 'odd' | 'even';

const hexPair = ({ secretKey, publicKey }: KeyPair) => ({ priv: bytesToHex(secretKey), pub: bytesToHex(publicKey) });

function newIdentity(keyCount = 20): Identity {
  const idSign = hexPair(ed25519KeyPair());
  const idDh = hexPair(x25519KeyPair());
  const spk = hexPair(x25519KeyPair());
  const signed = joinBytes(hexToBytes(idDh.pub), hexToBytes(spk.pub));
  return {
    idSign,
    idDh,
    spk,
    spkSig: bytesToHex(ed25519Sign(signed, hexToBytes(idSign.priv))),
    opks: Array.from({ length: keyCount }, (_, id) => ({ id, ...hexPair(x25519KeyPair()) })),
    nextOpkId: keyCount,
  };
}

/** The long-term keys of one account on this install, in one record that only changes by its one-time keys. */
export class NativeIdentityEngine {
  readonly cipher = 'x';
  private identity: Identity | null = null;
  /** Set when the record is to be forgotten, even where the phone failed to clear it. */
  private startAnew = false;

  constructor(
    readonly myUserId: string,
    private readonly records: AccountRecords,
  ) {}

  get idKey() {
    return `crypto.identity.${this.myUserId}`;
  }

  async load(): Promise<{ freshIdentity: boolean }> {
    if (this.identity) return { freshIdentity: false };
    const stored = this.startAnew ? null : await this.records.loadSecure<Identity>(this.idKey);
    if (stored?.idSign && stored.opks) {
      this.identity = stored;
      return { freshIdentity: false };
    }
    const identity = newIdentity();
    // Fails if the keys could not be stored: they must not be published then.
    await this.records.saveSecure(this.idKey, identity);
    this.identity = identity;
    this.startAnew = false;
    return { freshIdentity: true };
  }

  async reset() {
    this.identity = null;
    this.startAnew = true;
    await this.records.saveSecure(this.idKey, null).catch(ignoreFailure);
  }

  wipe() {
    return this.reset();
  }

  idSignPub() {
    return this.loaded().idSign.pub;
  }

  deviceSuffix() {
    return this.idSignPub().slice(0, 16);
  }

  packBundle() {
    return packBundle(this.loaded());
  }

  initiate(ownRoute: string, peerRoute: string, peer: PeerBundle) {
    return initiate(this.loaded(), ownRoute, peerRoute, peer);
  }

  respond(ownRoute: string, peerRoute: string, header: HandshakeHeader) {
    return respond(this.loaded(), ownRoute, peerRoute, header);
  }

  signDeviceCert(devicePub: string) {
    const { priv, pub } = this.loaded().idSign;
    return signDeviceCert(priv, pub, devicePub);
  }

  /** Whether the key was held. Another one takes its place. */
  async consumeOpk(id: number | null): Promise<boolean> {
    const { identity } = this;
    const at = identity?.opks.findIndex((opk) => opk.id === id) ?? -1;
    if (!identity || at < 0) return false;
    identity.opks.splice(at, 1);
    const start = identity.nextOpkId;
    const replacement = this.mint(identity, 1);
    await this.save().catch(() => this.withdraw(identity, replacement, start));
    return true;
  }

  /** The new keys as their bundles name them. A key that could not be stored is never offered to anybody. */
  async generateOneTimePreKeys(count: number, parity?: Parity): Promise<string[]> {
    const identity = this.loaded();
    if (count === 0) return [];
    const start = identity.nextOpkId;
    const minted = this.mint(identity, count, parity);
    try {
      await this.save();
    } catch {
      this.withdraw(identity, minted, start);
      throw new Error('[crypto] minted one-time prekeys could not be saved');
    }
    return minted.map(({ id, pub }) => JSON.stringify({ id, pub }));
  }

  private loaded(): Identity {
    if (!this.identity) throw new Error('[crypto] identity not loaded');
    return this.identity;
  }

  private save() {
    return this.records.saveSecure(this.idKey, this.identity);
  }

  private mint(identity: Identity, count: number, parity?: Parity) {
    return Array.from({ length: count }, () => {
      const skipsOne = parity !== undefined && (identity.nextOpkId % 2 === 0) !== (parity === 'even');
      const opk = { id: identity.nextOpkId + (skipsOne ? 1 : 0), ...hexPair(x25519KeyPair()) };
      identity.opks.push(opk);
      identity.nextOpkId = opk.id + 1;
      return opk;
    });
  }

  /** Other keys may have been made meanwhile: only the ids above all that are held are free again. */
  private withdraw(identity: Identity, minted: Identity['opks'], start: number) {
    identity.opks = identity.opks.filter((opk) => !minted.includes(opk));
    identity.nextOpkId = Math.max(start, ...identity.opks.map(({ id }) => id + 1));
  }
}

export const createIdentityEngine = (userId: string, records: AccountRecords) =>
  new NativeIdentityEngine(userId, records);
