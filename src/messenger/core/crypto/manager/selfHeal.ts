import { log } from '#/base/log';
import { ignoreEnvelope } from '../../envelope';
import type { CipherMessage } from '../chains';
import { isMissingOpkError } from '../handshake';
import type { NativeIdentityEngine } from '../identity';
import { errorText } from './diagnostics';
import type { Encryptor } from './encryptor';
import type { Install } from './install';
import { addressOf, deviceIn, isAddressOf, type PeerAddress } from './peerAddress';
import type { PinStore } from './pinStore';
import { isUnknownKeysError } from './senderCheck';
import { readableSessions } from './sessionRecord';
import type { SessionStore } from './sessionStore';

/** What became of a message that cannot be opened. */
export interface Undecryptable {
  peerId: string;
  undecryptable: true;
  /** Most likely meant for an earlier install of this account. */
  prePhone: boolean;
  /**
   * A new handshake to send back, and the device it is for. The message that led to it is acknowledged then: the peer
   * sends its text again, and the message would begin another session each time the relay offers it.
   */
  ping?: string;
  pingDevice?: string;
}

/** Begins sessions anew where messages can no longer be opened. */
export class SelfHeal {
  constructor(
    private readonly install: Install,
    private readonly identity: NativeIdentityEngine,
    private readonly pins: PinStore,
    private readonly sessions: SessionStore,
    private readonly encryptor: Encryptor,
  ) {}

  async recover(
    address: PeerAddress,
    message: CipherMessage,
    failure: unknown,
    isFreshIdentity: boolean,
  ): Promise<Undecryptable> {
    log.warn('crypto', 'inbound could not be decrypted', failure);
    const { from: peerId, fromDevice, srcDevice, x3dh: header } = message;
    const held = this.sessions.get(address);
    const noSession = held === undefined;
    const nothingOpenedYet = readableSessions(held).every(({ recvN }) => recvN === 0);
    const prePhone = isFreshIdentity && nothingOpenedYet && !isUnknownKeysError(failure);
    const mayHeal = this.sessions.noteFailure(address, header !== undefined || noSession);
    const ping = mayHeal ? await this.reestablish(address, peerId, fromDevice).catch(() => undefined) : undefined;

    const about = { route: fromDevice ? 'device' : 'legacy', hadX3dh: header !== undefined };
    const reestablished = ping !== undefined;
    if (isMissingOpkError(failure)) {
      this.install.report('missing_opk', { ...about, opkFound: false, reestablished });
    } else {
      const hadOpk = header !== undefined && header.opkId !== null;
      const found = { hadOpk, opkFound: hadOpk, noSession, reestablished, err: errorText(failure) };
      this.install.report('decrypt_failed', { ...about, ...found });
    }

    if (!ping) this.sessions.requestRemint(address);
    const result = { peerId, undecryptable: true, prePhone } as const;
    return ping ? { ...result, ping, pingDevice: srcDevice ?? fromDevice } : result;
  }

  /**
   * New sessions with all devices of a person, who hears of them with the next message. What is on its way under the
   * present ones is still read.
   */
  async renew(user: string): Promise<void> {
    const keys = this.sessions.all().flatMap(([key]) => (isAddressOf(key, user) ? [key] : []));
    const renewed = await Promise.all(
      keys.map((key) => {
        const device = deviceIn(key, user);
        return this.beginAnew(addressOf(this.install, user, device), user, device);
      }),
    );
    await this.sessions.save();
    if (renewed.some((record) => record)) this.install.tellReestablished(user);
  }

  private async beginAnew(address: PeerAddress, user: string, device?: string) {
    const { identity, install, pins, encryptor, sessions } = this;
    if (!device && user !== install.userId && pins.hadEntry(user)) return undefined;
    const bundle = await encryptor.freshBundle(user, device);
    return bundle && sessions.heal(address, identity.initiate(address.own, address.peer, bundle));
  }

  /** Gives the message that brings the new handshake to the peer. */
  private async reestablish(address: PeerAddress, user: string, device?: string): Promise<string | undefined> {
    const { install, encryptor, sessions } = this;
    const record = await this.beginAnew(address, user, device);
    if (!record) return undefined;
    const ping = encryptor.encryptWith(user, record, device, ignoreEnvelope());
    await sessions.save();
    log.warn('crypto', 're-establishing a stale session (self-heal)');
    install.tellReestablished(user);
    return ping;
  }
}
