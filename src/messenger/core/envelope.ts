import { flag, positive } from './fields';
import type { Status } from './messages';

/** The states that a message in a history transfer can have. */
export type SettledStatus = Exclude<Status, 'sending'>;
type Direction = 0 | 1;

export interface MediaChunk {
  id: string;
  seq: number;
  total: number;
  mime: string;
  data: string;
  name?: string;
  /** Milliseconds. */
  dur?: number;
  ot?: 1;
  rs?: 1;
  dm?: number;
  fw?: 1;
  /** The group whose conversation the media belong to. */
  g?: string;
}

export type Description = { t: 'offer' | 'answer'; sdp: string };
export type Candidate = { t: 'ice'; cand: string; mid: string | null; idx: number | null };
export type CallSignal = { cid: string } & (Description | Candidate | { t: 'bye' | 'decline' | 'busy' });
export type GroupCallSignal = { gcid: string } & (
  | Description
  | Candidate
  | { t: 'invite'; g: string }
  | { t: 'join' | 'leave' }
);

export interface ContactSyncRecord {
  userId: string;
  handle: string;
  colorIndex: number;
  avatar?: string;
  firstContactAt: number;
  lastTalkedAt: number;
  saved: boolean;
  savedAt?: number;
  name: string;
  provenance?: { kind: string; at: number };
}

export interface GroupCiphertext {
  g: string;
  from: string;
  kid: string;
  n: number;
  nonce: string;
  ct: string;
  sig: string;
}

export interface SenderKeyDistribution {
  keyId: string;
  chainKey: string;
  n: number;
  signPub: string;
}

export interface ReceivingChain {
  keyId: string;
  chainKey: string;
  recvN: number;
  signPub: string;
  skipped: Record<string, string>;
  /** The first message that the chain was made for; unknown in older records. */
  start?: number;
}

export interface GroupRecord {
  id: string;
  owner: string;
  members: string[];
  epoch: number;
  createdAt: number;
}

export const GROUP_CHANGES = ['create', 'add', 'remove', 'transfer', 'dissolve', 'leave'] as const;
export type GroupChange = (typeof GROUP_CHANGES)[number];

export interface GroupUpdate extends GroupRecord {
  kind: GroupChange | 'unknown';
  subject?: string;
}

export interface MessageEnvelope {
  k: 'm';
  id: string;
  body: string;
  /** The Shout post that the first message of a conversation answers. */
  sc?: string;
  /** To be opened once. */
  ot?: 1;
  /** Sent again, since its delivery was never confirmed. */
  rs?: 1;
  /** Seconds until it disappears. */
  dm?: number;
  fw?: 1;
}

type SubjectEnvelope = {
  k: 'subj';
  v: 1;
  origin: 'hand' | 'shout';
  subject: string | null;
  ref?: string;
  ts: number;
};

export type History = { out: Direction; ts: number; st?: SettledStatus };

/** History and contacts on their way to another device of the same account. */
export type AccountEnvelope = { k: 'acct' } & (
  | { t: 'begin'; total: number }
  | { t: 'done' }
  | { t: 'contact'; c: ContactSyncRecord }
  | ({ t: 'm'; to: string; m: string } & History)
  | ({ t: 'x'; to: string; c: string } & History)
  | { t: 'gmeta'; g: GroupRecord & { name?: string } }
  | ({ t: 'gm'; gid: string; m: string; sender?: string } & History)
  | ({ t: 'gx'; gid: string; c: string; sender?: string } & History)
  | { t: 'grecv'; gid: string; member: string; chains: Record<string, ReceivingChain> }
);

/**
 * What one messenger device tells another, inside the encryption: one small JSON object whose `k` names its kind.
 * Builders leave out whatever is not set; flags are the number 1.
 */
export type Envelope =
  | MessageEnvelope
  | { k: 'r'; kind: 'd' | 'r'; ids: string[] }
  | { k: 't' }
  | ({ k: 'x' } & MediaChunk)
  | SubjectEnvelope
  | { k: 'g'; e: GroupCiphertext }
  | { k: 'gsk'; g: string; from: string; d: SenderKeyDistribution }
  | { k: 'gm'; u: GroupUpdate }
  | { k: 'gcall'; s: GroupCallSignal }
  | { k: 'call'; s: CallSignal }
  | { k: 'sync'; to: string; m: string; ts: number }
  | AccountEnvelope
  | { k: 'ignore' };

/** JSON leaves out what is undefined, so an unset option needs no more than that. */
const write = (envelope: Envelope) => JSON.stringify(envelope);

export const messageEnvelope = (
  id: string,
  body: string,
  sc?: string,
  oneTime?: boolean,
  resent?: boolean,
  dm?: number,
  forwarded?: boolean,
) =>
  write({
    k: 'm',
    id,
    body,
    sc: sc || undefined,
    ot: flag(oneTime),
    rs: flag(resent),
    dm: positive(dm),
    fw: flag(forwarded),
  });
export const receiptEnvelope = (kind: 'd' | 'r', ids: string[]) => write({ k: 'r', kind, ids });
export const typingEnvelope = () => write({ k: 't' });
export const mediaChunkEnvelope = (chunk: MediaChunk) => write({ k: 'x', ...chunk });
export const subjectEnvelope = (origin: 'hand' | 'shout', subject: string | null, ts: number, ref?: string) =>
  write({ k: 'subj', v: 1, origin, subject, ref: ref || undefined, ts });
export const groupMessageEnvelope = (e: GroupCiphertext) => write({ k: 'g', e });
export const senderKeyEnvelope = (g: string, from: string, d: SenderKeyDistribution) => write({ k: 'gsk', g, from, d });
export const groupUpdateEnvelope = (u: GroupUpdate) => write({ k: 'gm', u });
export const groupCallSignalEnvelope = (s: GroupCallSignal) => write({ k: 'gcall', s });
export const callSignalEnvelope = (s: CallSignal) => write({ k: 'call', s });
export const selfSyncEnvelope = (to: string, m: string, ts: number) => write({ k: 'sync', to, m, ts });
export const ignoreEnvelope = () => write({ k: 'ignore' });

export const acctBeginEnvelope = (total: number) => write({ k: 'acct', t: 'begin', total });
export const acctDoneEnvelope = () => write({ k: 'acct', t: 'done' });
export const acctContactEnvelope = (c: ContactSyncRecord) => write({ k: 'acct', t: 'contact', c });
export const acctTextEnvelope = (to: string, out: Direction, m: string, ts: number, st?: SettledStatus) =>
  write({ k: 'acct', t: 'm', to, out, m, ts, st });
export const acctMediaChunkEnvelope = (to: string, out: Direction, c: string, ts: number, st?: SettledStatus) =>
  write({ k: 'acct', t: 'x', to, out, c, ts, st });
export const acctGroupMetaEnvelope = (g: GroupRecord & { name?: string }) => write({ k: 'acct', t: 'gmeta', g });
export const acctGroupTextEnvelope = (
  gid: string,
  out: Direction,
  m: string,
  ts: number,
  sender?: string,
  st?: SettledStatus,
) => write({ k: 'acct', t: 'gm', gid, out, m, ts, sender, st });
export const acctGroupMediaChunkEnvelope = (
  gid: string,
  out: Direction,
  c: string,
  ts: number,
  sender?: string,
  st?: SettledStatus,
) => write({ k: 'acct', t: 'gx', gid, out, c, ts, sender, st });
export const acctGroupRecvEnvelope = (gid: string, member: string, chains: Record<string, ReceivingChain>) =>
  write({ k: 'acct', t: 'grecv', gid, member, chains });
