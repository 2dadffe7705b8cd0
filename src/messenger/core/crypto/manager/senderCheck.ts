import type { CipherMessage } from '../chains';
import { type HandshakeHeader, unpackBundle } from '../handshake';
import type { NativeIdentityEngine } from '../identity';
import type { DeviceFindings } from './deviceFindings';
import { type DeviceEntry, type DeviceRegistry, isAnchor } from './deviceRegistry';
import type { Install } from './install';
import type { PeerAddress } from './peerAddress';
import type { PinStore } from './pinStore';
import type { PreKeys } from './preKeys';
import type { SessionStore } from './sessionStore';

/** The account's bundle has other keys, and its device list names no first device. Both may be a little late. */
const ERR_UNKNOWN_KEYS = '[crypto] handshake keys that are not known to be of the sender';
export const isUnknownKeysError = (error: unknown) => error instanceof Error && error.message === ERR_UNKNOWN_KEYS;

export interface CheckedSender {
  /** The back end did not say what is needed to judge the sender. */
  isUnanswered?: true;
  /** Why the handshake is not answered. */
  refusal?: Error;
  /**
   * The key that the session is kept under in place of the signing key that the sender names: nobody has signed the two
   * together, so the Diffie-Hellman key is all that the sender has proven to hold.
   */
  key?: string;
  /** The sender's key, when its pin does not vouch for it and the user was not told so yet. */
  unlisted?: string;
}

const refused = (reason: string): CheckedSender => ({ refusal: new Error(reason) });

/** Checks the sender of a new handshake. */
export class SenderCheck {
  constructor(
    private readonly install: Install,
    private readonly identity: NativeIdentityEngine,
    private readonly registry: DeviceRegistry,
    private readonly pins: PinStore,
    private readonly sessions: SessionStore,
    private readonly preKeys: PreKeys,
  ) {}

  async check(
    address: PeerAddress,
    message: CipherMessage,
    header: HandshakeHeader,
    findings?: DeviceFindings,
  ): Promise<CheckedSender> {
    const { from, fromDevice } = message;
    const list = await this.registry.peerList(from);
    const signed = await this.signedDhKey(from, list, header.idSign);
    if (signed === 'unanswered') return { isUnanswered: true };
    const isOwnAccount = from === this.install.userId;
    // A phone that was replaced after it had written is named nowhere any more.
    const isReplaced = signed === null && !isOwnAccount && list?.some(isAnchor) === true;
    if (signed === null && !isOwnAccount && !isReplaced) return refused(ERR_UNKNOWN_KEYS);
    if (signed !== header.idDh && !isReplaced) return refused('handshake keys do not belong together');
    if (isOwnAccount) {
      const isOwn = this.isOwnDevice(list, header.idSign);
      return isOwn ? {} : refused('handshake of a device that is not of this account');
    }
    const key = isReplaced ? header.idDh : header.idSign;
    const held = this.sessions.get(address)?.s.peerIdSignPub;
    if (held === key) return { key };
    const unlisted = this.pins.checkSender(from, key, list, findings);
    if (held && !fromDevice && !this.legacyAccept(list, key)) {
      return refused('legacy-route device not trusted under the account anchor');
    }
    return { key, unlisted };
  }

  /**
   * The Diffie-Hellman key that a signing key of the sender has signed; null when the sender has no such signing key. A
   * handshake is not signed itself, and signing keys are public: without this, anybody could write under the key of
   * somebody else, and the safety words would be that person's.
   */
  private async signedDhKey(user: string, list: DeviceEntry[] | null, key: string) {
    if (key === this.identity.idSignPub()) return unpackBundle(this.identity.packBundle()).idDhPub;
    const known = list?.find(({ idSign }) => idSign === key)?.idDh ?? this.pins.get(user)?.dh?.[key];
    if (known || user === this.install.userId) return known ?? null;
    try {
      const bundle = await this.install.once(`account ${user}`, () => this.registry.accountBundle(user));
      if (bundle?.idSignPub === key) return bundle.idDhPub;
      return list ? null : 'unanswered';
    } catch {
      return 'unanswered';
    }
  }

  /** Own devices are those that this install certified, and those of the device that certified this install. */
  private isOwnDevice(list: DeviceEntry[] | null, key: string) {
    const own = this.identity.idSignPub();
    const cert = this.preKeys.ownCert;
    const certifier = cert && list?.find(({ idSign }) => this.registry.isCertified(idSign, own, cert))?.idSign;
    const trusted = certifier ? [own, certifier] : [own];
    const listed = list?.filter((entry) => entry.idSign === key) ?? [];
    return key === own || listed.some((entry) => trusted.some((one) => this.registry.vouches(one, entry)));
  }

  /** Whether a peer's account route may change to this key: a listed first device must have certified it. */
  private legacyAccept(list: DeviceEntry[] | null, key: string) {
    const anchor = list?.find(isAnchor);
    if (!anchor) return true;
    return list?.some((entry) => entry.idSign === key && this.registry.vouches(anchor.idSign, entry)) === true;
  }
}
