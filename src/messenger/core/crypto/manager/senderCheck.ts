import type { CipherMessage } from '../chains';
import { type HandshakeHeader, unpackBundle } from '../handshake';
import type { NativeIdentityEngine } from '../identity';
import { type DeviceEntry, type DeviceRegistry, isAnchor } from './deviceRegistry';
import type { Install } from './install';
import type { PeerAddress } from './peerAddress';
import type { PinStore } from './pinStore';
import type { PreKeys } from './preKeys';
import type { SessionStore } from './sessionStore';

export interface CheckedSender {
  /** Why the handshake is not answered. */
  refusal?: Error;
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

  async check(address: PeerAddress, message: CipherMessage, header: HandshakeHeader, context?: object) {
    const { from, fromDevice } = message;
    const list = await this.registry.peerList(from);
    if (!this.keysBelongTogether(from, list, header)) return refused('handshake keys do not belong together');
    if (from === this.install.userId) {
      const isOwn = this.isOwnDevice(list, header.idSign);
      return isOwn ? {} : refused('handshake of a device that is not of this account');
    }
    const held = this.sessions.get(address)?.s.peerIdSignPub;
    if (held === header.idSign) return {};
    const unlisted = this.pins.checkSender(from, header.idSign, list, context);
    if (held && !fromDevice && !this.legacyAccept(list, header.idSign)) {
      return refused('legacy-route device not trusted under the account anchor');
    }
    return { unlisted };
  }

  /** Whether the header's two identity keys belong to one another, as far as the sender's keys are known. */
  private keysBelongTogether(user: string, list: DeviceEntry[] | null, { idSign, idDh }: HandshakeHeader) {
    const own = idSign === this.identity.idSignPub() ? this.identity.packBundle() : undefined;
    const bundle = own ?? list?.find((entry) => entry.idSign === idSign);
    if (!bundle) return (this.pins.get(user)?.dh?.[idSign] ?? idDh) === idDh;
    try {
      return unpackBundle(bundle).idDhPub === idDh;
    } catch {
      return false;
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
