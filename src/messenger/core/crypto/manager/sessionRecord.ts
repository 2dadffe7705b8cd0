import { ignoreEnvelope } from '../../envelope';
import { type CipherMessage, decrypt } from '../chains';
import type { ChainSession, HandshakeHeader } from '../handshake';

const MAX_MINTS = 6;
const REMINT_PAUSE_MS = 5000;
const REMEMBERED_MARKS = 200;

/** The sessions of one address. */
export interface SessionRecord {
  s: ChainSession;
  /** A message of the peer has been opened on this address. */
  established: boolean;
  /** The handshake that made `s`; it goes with every message until the address is established. */
  outHeader?: HandshakeHeader;
  headerSent?: boolean;
  mints?: number;
  lastMintAt?: number;
  /** The peer is to hear of `s`, because messages were missed under the sessions before. */
  isNews?: boolean;
  /** A message of the peer could not be opened: the next message may bring a new handshake. */
  remintRequested?: boolean;
  /** The session before `s`: messages may still be on their way under it, and the peer may still write with it. */
  prevS?: ChainSession;
  /** The last session that the peer has written with, where `s` and `prevS` are both new and may never have arrived. */
  heardS?: ChainSession;
  /** Marks of the messages that were opened last, each with the relay's time, to know them when they come again. */
  opened?: string[];
  /** The relay's time of the latest message that was opened and whose mark is gone. */
  forgottenUntil?: number;
}

/** What the initiating side of a handshake has afterwards. */
export interface Initiated {
  session: ChainSession;
  header: HandshakeHeader;
}

export interface Opened {
  text: string;
  session: ChainSession;
  /** The session is new: it answers the handshake that came with the message. */
  answered?: boolean;
}

/** The one to write with first. */
export const readableSessions = (record?: SessionRecord): ChainSession[] =>
  record ? [record.s, record.prevS, record.heardS].filter((session) => session !== undefined) : [];

const isHeard = ({ recvN }: ChainSession) => recvN > 0;

/**
 * The sessions that stay readable when a new one replaces them. A peer that never gets the new handshake, because of
 * a block or a lost frame, goes on writing with the last session it knows.
 */
export function sessionsBefore([prevS, ...older]: ChainSession[]): Pick<SessionRecord, 'prevS' | 'heardS'> {
  return { prevS, heardS: prevS && !isHeard(prevS) ? older.find(isHeard) : undefined };
}

/** Whether an unanswered handshake is to be made anew. */
export function needsRemint(record: SessionRecord, now: number): boolean {
  const { established, headerSent, remintRequested, mints = 1, lastMintAt = 0 } = record;
  const isWanted = !established && headerSent === true && remintRequested === true;
  return isWanted && mints < MAX_MINTS && Math.abs(now - lastMintAt) >= REMINT_PAUSE_MS;
}

/** Tries sessions in turn; the first one's failure is the one to tell. */
export function openWith(sessions: ChainSession[], message: CipherMessage): Opened {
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

/** Opens a message with a held session, or with a new one that `answer` makes of its handshake. */
export function openOrAnswer(
  record: SessionRecord | undefined,
  message: CipherMessage,
  answer: (header: HandshakeHeader) => ChainSession,
): Opened {
  const sessions = readableSessions(record);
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
    const session = answer(header);
    return { text: decrypt(session, message, true), session, answered: true };
  }
}

/**
 * Identifies a message by the end of its authentication tag. Its number is not unique: every session counts from 0, and
 * a phone that lost its last writes uses numbers again.
 */
const MARK_LENGTH = 8;
const markOf = ({ ct }: CipherMessage) => ct.slice(-MARK_LENGTH).toLowerCase();
const timeOf = (marked: string) => Number(marked.slice(MARK_LENGTH)) || 0;

export const wasOpened = (record: SessionRecord | undefined, message: CipherMessage) =>
  record?.opened?.some((marked) => marked.startsWith(markOf(message))) === true;

function noteOpened(record: SessionRecord | undefined, message: CipherMessage, sentAt = 0) {
  const opened = [...(record?.opened ?? []), `${markOf(message)}${sentAt}`];
  const forgotten = opened.splice(0, opened.length - REMEMBERED_MARKS).map(timeOf);
  return { opened, forgottenUntil: Math.max(record?.forgottenUntil ?? 0, ...forgotten) };
}

/**
 * Whether a message that cannot be opened is an old repeat whose mark was dropped. The number alone does not tell: the
 * message may belong to a session that this phone has lost, and then a new one must be begun.
 */
export function isOldRepeat(
  record: SessionRecord | undefined,
  { n, x3dh: header }: CipherMessage,
  sentAt?: number,
): boolean {
  if (!sentAt || sentAt > (record?.forgottenUntil ?? 0)) return false;
  return readableSessions(record).some(
    ({ ek, recvN, skipped }) => n < recvN && !skipped[n] && (!header || header.ek === ek),
  );
}

/**
 * The record after a message was opened. Its session is used for sending from now on; the previous one stays readable.
 * When both sides have begun a session at the same time, the one of the side with the smaller name is kept
 * (`ownStands`).
 */
export function settled(
  record: SessionRecord | undefined,
  { session, text, answered }: Opened,
  message: CipherMessage,
  ownStands: boolean,
  sentAt?: number,
): SessionRecord {
  const marks = noteOpened(record, message, sentAt);
  if (record?.isNews && session !== record.s && !answered) return Object.assign(record, marks);
  const others = readableSessions(record).filter(
    (held) => held !== session && held.peerIdSignPub === session.peerIdSignPub,
  );
  const ownWaits = record && !record.established && others[0] === record.s && ownStands;
  if (ownWaits && message.x3dh && text !== ignoreEnvelope()) {
    return Object.assign(record, { prevS: session, heardS: others.slice(1).find(isHeard), ...marks });
  }
  return { s: session, established: true, ...sessionsBefore(others), ...marks };
}
