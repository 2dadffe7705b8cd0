import { ignoreEnvelope } from '../../envelope';
import { type CipherMessage, decrypt } from '../chains';
import type { CryptoManager } from '../cryptoManager';
import type { ChainSession, HandshakeHeader } from '../handshake';
import { type Examined, examine } from './examine';
import { noteDhKey, noteUnlisted } from './pins';
import { afterOpkConsumed } from './preKeys';
import type { SessionRecord } from './records';
import { isRouteOf, type Route, routeTo } from './routes';
import { recover } from './selfHeal';
import { readableSessions } from './sessions';

const rememberedMessages = 100;
const maxRoutes = 50;

export type InboundResult =
  /** Nothing that could be judged now, or a text that is still being filed; the relay should bring it again. */
  | null
  | {
      peerId: string;
      text: string;
      /**
       * To be called once the text is stored with its owner, or of no more use. Until then the message counts as not
       * delivered: after a restart it gives its text again. Never fails.
       */
      filed(): Promise<void>;
    }
  /** To be acknowledged and forgotten: not from whom it says, or filed before. */
  | { peerId: string; rejected: 'sender_stamp' | 'repeat' }
  | {
      peerId: string;
      undecryptable: true;
      /** Most likely meant for an earlier install of this account. */
      prePhone: boolean;
      /** A new handshake to send back, and the device it is for. */
      ping?: string;
      pingDevice?: string;
    };

const isText = (value: unknown): value is string => typeof value === 'string' && value !== '';
/** Device ids name what is stored, so they may not be as long as their sender likes. */
const isId = (value: unknown): value is string => isText(value) && value.length <= 200;

function readHeader(value: unknown): HandshakeHeader | undefined {
  if (typeof value !== 'object' || value === null) return undefined;
  const { idSign, idDh, ek, opkId = null } = value as Partial<HandshakeHeader>;
  return isText(idSign) && isText(idDh) && isText(ek) ? { idSign, idDh, ek, opkId } : undefined;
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
    console.warn('[crypto] inbound: malformed envelope');
    return null;
  }
}

interface Opened {
  text: string;
  session: ChainSession;
  /** The session is new: it answers the handshake that came with the message. */
  answered?: boolean;
  /** The user was told of the sender's device, and the pins remember it. */
  told?: boolean;
}

/** Tries sessions in turn; the first one's failure is the one to tell. */
function openWith(sessions: ChainSession[], message: CipherMessage): Opened {
  const failures: unknown[] = [];
  for (const session of sessions) {
    try {
      return { text: decrypt(session, message, true), session };
    } catch (error) {
      failures.push(error);
    }
  }
  throw failures[0] ?? new Error('no session and no handshake');
}

function openOrAnswer(m: CryptoManager, route: Route, message: CipherMessage, examined: Examined): Opened {
  const sessions = readableSessions(m.sessions.get(route.key));
  const header = message.x3dh;
  if (!header) return openWith(sessions, message);
  const answered = sessions.find(({ ek }) => ek === header.ek);
  if (answered) return openWith([answered], message);
  try {
    // Sessions from before handshakes were remembered.
    return openWith(
      sessions.filter(({ ek, peerIdSignPub }) => !ek && peerIdSignPub === header.idSign),
      message,
    );
  } catch {
    if (examined.refusal) throw examined.refusal;
    const session = m.engine.respond(route.own, route.peer, header);
    return { text: decrypt(session, message, true), session, answered: true };
  }
}

/**
 * Nothing of the message has to be stored before its text is filed: the relay has it until then. Since other messages
 * are stored meanwhile, its key stays with its session for as long.
 */
function handOver(m: CryptoManager, { text, session, told }: Opened, message: CipherMessage): InboundResult {
  const { from, n, x3dh: header } = message;
  const key = session.skipped[n] ?? '';
  m.filing.add(key);
  const filed = async () => {
    m.filing.delete(key);
    delete session.skipped[n];
    // Memory is the truth: the next write holds whatever this one does not.
    await m.persistSessions().catch(() => {});
    if (told) m.keepPins();
    if (header && header.ek === session.ek) afterOpkConsumed(m, header.opkId);
  };
  return { peerId: from, text, filed };
}

/** What a message gives that was opened before: its text only if the app ended before that was filed. */
function openAgain(m: CryptoManager, record: SessionRecord, message: CipherMessage): InboundResult {
  const holders = readableSessions(record).filter(({ skipped }) => skipped[message.n]);
  if (holders.some(({ skipped }) => m.filing.has(skipped[message.n] ?? ''))) return null;
  try {
    return handOver(m, openWith(holders, message), message);
  } catch {
    return { peerId: message.from, rejected: 'repeat' };
  }
}

/**
 * The end of its tag tells one message from all others. Its number does not: every session counts from 0, and a phone
 * that lost its last writes counts them anew.
 */
const markOf = ({ ct }: CipherMessage) => ct.slice(-8).toLowerCase();

/**
 * Whether a message that does not open was opened so long ago that its mark is gone. Numbers can tell that: only the
 * latest ones are ever counted anew.
 */
function isOldRepeat(m: CryptoManager, route: Route, { n, x3dh: header }: CipherMessage): boolean {
  let openedLater = 0;
  return readableSessions(m.sessions.get(route.key)).some(({ ek, recvN, skipped }) => {
    const isUsedUp = n < recvN && !skipped[n] && (!header || header.ek === ek);
    const isForgotten = recvN - n + openedLater > rememberedMessages;
    openedLater += recvN;
    return isUsedUp && isForgotten;
  });
}

/** Whoever claims ever new devices loses the oldest sessions, instead of filling this one's memory. */
function makeRoom(m: CryptoManager, user: string) {
  const routes = [...m.sessions.keys()].filter((key) => isRouteOf(key, user));
  for (const oldest of routes.slice(0, -maxRoutes)) m.sessions.delete(oldest);
}

/**
 * Writes from now on with the session that a message came with; the one before stays for reading. When both sides began
 * at once, the handshake of the side with the smaller route id wins: that side goes on waiting for its answer.
 * Gives whether another session was replaced.
 */
function settle(m: CryptoManager, route: Route, { session, text }: Opened, message: CipherMessage): boolean {
  m.failures.delete(route.key);
  const record = m.sessions.get(route.key);
  const opened = [...(record?.opened ?? []), markOf(message)].slice(-rememberedMessages);
  const [other] = readableSessions(record).filter(
    (held) => held !== session && held.peerIdSignPub === session.peerIdSignPub,
  );
  const ownWaits = record && !record.established && other === record.s && route.own < route.peer;
  if (ownWaits && message.x3dh && text !== ignoreEnvelope()) {
    Object.assign(record, { prevS: session, opened });
    return false;
  }
  m.sessions.set(route.key, { s: session, established: true, prevS: other, opened });
  if (!record) makeRoom(m, message.from);
  return record !== undefined && record.s !== session;
}

async function open(m: CryptoManager, route: Route, message: CipherMessage, context?: object): Promise<InboundResult> {
  const { from, x3dh: header } = message;
  const isKnown = !header || readableSessions(m.sessions.get(route.key)).some(({ ek }) => ek === header.ek);
  const examined: Examined = isKnown ? {} : await examine(m, route, message, header, context);

  // Nothing waits from here until the session is settled, so messages that arrive together do not cross.
  const held = m.sessions.get(route.key);
  if (held?.opened?.includes(markOf(message))) return openAgain(m, held, message);
  const opened = openOrAnswer(m, route, message, examined);
  const replaced = settle(m, route, opened, message);
  const key = opened.session.peerIdSignPub;
  const unlisted = opened.answered ? examined.unlisted : m.pins.get(from)?.stale?.find((stale) => stale === key);
  if (unlisted) noteUnlisted(m, from, unlisted, context);
  if (opened.answered && header) {
    noteDhKey(m, from, header.idSign, header.idDh);
    if (replaced) m.tellReestablished(from);
  }
  return handOver(m, { ...opened, told: unlisted !== undefined }, message);
}

/** Never fails: what cannot be read is a result too. */
export async function onCiphertext(
  m: CryptoManager,
  ciphertext: string,
  relaySender?: string,
  context?: object,
): Promise<InboundResult> {
  const message = readMessage(ciphertext);
  if (!message) return null;
  const peerId = message.from;
  if (relaySender !== peerId) {
    m.report('sender_stamp_mismatch', relaySender ? {} : { reason: 'missing' });
    return { peerId, rejected: 'sender_stamp' };
  }
  const route = routeTo(m, peerId, message.fromDevice);
  try {
    return await open(m, route, message, context);
  } catch (error) {
    return isOldRepeat(m, route, message) ? { peerId, rejected: 'repeat' } : recover(m, route, message, error);
  }
}
