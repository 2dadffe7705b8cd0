import { log } from '#/base/log';
import { createPace } from '../../pace';
import type { CipherMessage } from '../chains';
import { isKeyText } from '../derive';
import type { HandshakeHeader } from '../handshake';
import type { NativeIdentityEngine } from '../identity';
import type { DeviceFindings } from './deviceFindings';
import type { Install } from './install';
import { addressOf, type PeerAddress } from './peerAddress';
import type { PinStore } from './pinStore';
import type { PreKeys } from './preKeys';
import type { SelfHeal, Undecryptable } from './selfHeal';
import type { CheckedSender, SenderCheck } from './senderCheck';
import type { Held, SessionStore } from './sessionStore';

export type InboundResult =
  /** Nothing that could be judged now, or a text that is still being filed; the relay should bring it again. */
  | null
  | {
      peerId: string;
      /** Missing for a message from somebody whose devices are not known. */
      fromDevice?: string;
      text: string;
      /**
       * To be called once the text is stored with its owner, or of no more use. Until then the message counts as not
       * delivered: after a restart it gives its text again. Never fails.
       */
      filed(): Promise<void>;
    }
  /** To be acknowledged and dropped: the sender is forged, or the message was filed before. */
  | { peerId: string; rejected: 'sender_stamp' | 'repeat' }
  | Undecryptable;

const isText = (value: unknown): value is string => typeof value === 'string' && value !== '';
/** Device ids become names of records, so their length is limited. */
const isId = (value: unknown): value is string => isText(value) && value.length <= 200;

function readHeader(value: unknown): HandshakeHeader | undefined {
  if (typeof value !== 'object' || value === null) return undefined;
  const { idSign, idDh, ek, opkId = null } = value as Partial<HandshakeHeader>;
  const isSound = isKeyText(idSign) && isKeyText(idDh) && isKeyText(ek);
  return isSound && (opkId === null || Number.isSafeInteger(opkId)) ? { idSign, idDh, ek, opkId } : undefined;
}

function readMessage(ciphertext: string): CipherMessage | null {
  try {
    const message = JSON.parse(ciphertext);
    if (!isText(message?.from)) return null;
    const { x3dh, fromDevice, srcDevice } = message;
    return {
      ...message,
      x3dh: readHeader(x3dh),
      fromDevice: isId(fromDevice) ? fromDevice : undefined,
      srcDevice: isId(srcDevice) ? srcDevice : undefined,
    };
  } catch {
    log.warn('crypto', 'inbound: malformed envelope');
    return null;
  }
}

/** Opens what the relay brings. */
export class Decryptor {
  private readonly pace = createPace();
  /** By address: ends with the opening of the message that came last. Each waits for the one before it. */
  private readonly openings = new Map<string, Promise<unknown>>();

  constructor(
    private readonly install: Install,
    private readonly identity: NativeIdentityEngine,
    private readonly pins: PinStore,
    private readonly sessions: SessionStore,
    private readonly preKeys: PreKeys,
    private readonly senderCheck: SenderCheck,
    private readonly selfHeal: SelfHeal,
  ) {}

  /** Never fails: what cannot be read is a result too. */
  async onCiphertext(
    ciphertext: string,
    relaySender: string | undefined,
    findings: DeviceFindings | undefined,
    isFreshIdentity: boolean,
    sentAt?: number,
  ): Promise<InboundResult> {
    const message = readMessage(ciphertext);
    if (!message) return null;
    const peerId = message.from;
    if (relaySender !== peerId) {
      this.install.report('sender_stamp_mismatch', relaySender ? {} : { reason: 'missing' });
      return { peerId, rejected: 'sender_stamp' };
    }
    const address = addressOf(this.install, peerId, message.fromDevice);
    const opening = this.open(address, message, sentAt, findings);
    const forget = () => {
      if (this.openings.get(address.key) === ended) this.openings.delete(address.key);
    };
    const ended = opening.then(forget, forget);
    this.openings.set(address.key, ended);
    try {
      return await opening;
    } catch (error) {
      if (this.sessions.isOldRepeat(address, message, sentAt)) return { peerId, rejected: 'repeat' };
      return this.selfHeal.recover(address, message, error, isFreshIdentity);
    }
  }

  private async open(
    address: PeerAddress,
    message: CipherMessage,
    sentAt?: number,
    findings?: DeviceFindings,
  ): Promise<InboundResult> {
    const { identity, install, pins, sessions } = this;
    const { from, x3dh: header } = message;
    const isKnown = !header || sessions.knowsHandshake(address, header);
    const before = this.openings.get(address.key);
    const checked: CheckedSender = isKnown ? {} : await this.senderCheck.check(address, message, header, findings);
    // Texts are shown in the order in which they are opened. A later one may need no check any more.
    await before;
    // All messages of a new person wait for the same answer. Opened in one go, they would keep the screen waiting.
    await this.pace();

    // No `await` from here until the session is updated, so that concurrent messages see a consistent state.
    if (sessions.wasOpened(address, message)) return this.openAgain(address, message);
    if (checked.isUnanswered) return null;
    if (!isKnown && sessions.isKnownElsewhere(address, message)) return { peerId: from, rejected: 'repeat' };
    const opened = sessions.open(address, message, sentAt, (handshake) => {
      if (checked.refusal) throw checked.refusal;
      return identity.respond(address.own, address.peer, { ...handshake, idSign: checked.key ?? handshake.idSign });
    });
    const key = opened.session.peerIdSignPub;
    const unlisted = checked.unlisted ?? pins.get(from)?.stale?.find((stale) => stale === key);
    if (unlisted) pins.noteUnlisted(from, unlisted, findings);
    if (opened.answered && header) {
      pins.noteDhKey(from, key, header.idDh);
      // Also where the earlier session is kept: a peer that begins a new one may have missed messages.
      if (opened.hadSession) install.tellReestablished(from);
    }
    return this.handOver(opened, message, unlisted !== undefined);
  }

  private openAgain(address: PeerAddress, message: CipherMessage): InboundResult {
    try {
      const held = this.sessions.openAgain(address, message);
      return held ? this.handOver(held, message) : null;
    } catch {
      return { peerId: message.from, rejected: 'repeat' };
    }
  }

  private handOver({ text, session, release }: Held, message: CipherMessage, pinsChanged = false): InboundResult {
    const { from, fromDevice, x3dh: header } = message;
    const filed = async () => {
      await release();
      if (pinsChanged) this.pins.keep();
      if (header && header.ek === session.ek) this.preKeys.afterOpkConsumed(header.opkId);
    };
    return { peerId: from, fromDevice, text, filed };
  }
}
