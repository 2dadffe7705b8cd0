/**
 * What one messenger device tells another, inside the encryption: one small JSON object whose `k` names its kind.
 * Builders leave out whatever is not set; flags are the number 1.
 */
export type Status = 'sending' | 'failed' | 'sent' | 'delivered' | 'read';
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

type Description = { t: 'offer' | 'answer'; sdp: string };
type Candidate = { t: 'ice'; cand: string; mid: string | null; idx: number | null };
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
}

export interface GroupRecord {
  id: string;
  owner: string;
  members: string[];
  epoch: number;
  createdAt: number;
}

const groupChanges = ['create', 'add', 'remove', 'transfer', 'dissolve', 'leave'] as const;
export type GroupChange = (typeof groupChanges)[number];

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

export type SubjectEnvelope = {
  k: 'subj';
  v: 1;
  origin: 'hand' | 'shout';
  subject: string | null;
  ref?: string;
  ts: number;
};

type History = { out: Direction; ts: number; st?: SettledStatus };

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
const flag = (on?: boolean) => (on ? 1 : undefined);
const positive = (value?: unknown) => (typeof value === 'number' && value > 0 ? value : undefined);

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

type Fields = Record<string, unknown>;

const isText = (value: unknown): value is string => typeof value === 'string';
const isFilled = (value: unknown): value is string => isText(value) && value !== '';
const isNumber = (value: unknown): value is number => typeof value === 'number';
const isRecord = (value: unknown): value is Fields =>
  typeof value === 'object' && value !== null && !Array.isArray(value);
const one = (value: unknown) => (value === 1 ? 1 : undefined);
const textOr = <Other>(value: unknown, other: Other) => (isText(value) ? value : other);

/** A copy without the fields that are not set. */
function tidy<Value extends object>(value: Value): Value {
  return Object.fromEntries(Object.entries(value).filter(([, field]) => field !== undefined)) as Value;
}

const ignored: Envelope = { k: 'ignore' };

/**
 * Never fails. Text of a sender that writes no envelopes, and a damaged core message, show as the text that came;
 * anything else that cannot be read is ignored.
 */
export function parseEnvelope(text: string): Envelope {
  const value = parseJson(text);
  const envelope = isRecord(value) && isText(value.k) ? readEnvelope(value) : undefined;
  return envelope ?? { k: 'm', id: `r${newMsgId()}`, body: text };
}

/** Undefined for what should show as plain text. */
function readEnvelope(value: Fields): Envelope | undefined {
  switch (value.k) {
    case 'm':
      return readMessage(value);
    case 'r':
      return (value.kind === 'd' || value.kind === 'r') && Array.isArray(value.ids) ? (value as Envelope) : undefined;
    case 't':
      return { k: 't' };
    case 'x':
      return readMediaChunk(value);
    case 'subj':
      return readSubject(value) ?? ignored;
    case 'g': {
      const e = value.e;
      return isRecord(e) && isText(e.g) && isText(e.from) && isText(e.kid)
        ? { k: 'g', e: e as unknown as GroupCiphertext }
        : ignored;
    }
    case 'gsk': {
      const { g, from, d } = value;
      return isText(g) && isText(from) && isRecord(d) && isText(d.keyId)
        ? { k: 'gsk', g, from, d: d as unknown as SenderKeyDistribution }
        : ignored;
    }
    case 'gm': {
      const u = value.u;
      if (!isRecord(u) || !isText(u.id) || !isText(u.owner) || !Array.isArray(u.members)) return ignored;
      const kind = groupChanges.find((change) => change === u.kind) ?? 'unknown';
      return { k: 'gm', u: { ...(u as unknown as GroupUpdate), kind } };
    }
    case 'gcall': {
      const s = parseGroupCallSignal(value.s);
      return s ? { k: 'gcall', s } : ignored;
    }
    case 'call': {
      const s = parseCallSignal(value.s);
      return s ? { k: 'call', s } : ignored;
    }
    case 'sync': {
      const { to, m, ts } = value;
      return isText(to) && isText(m) ? { k: 'sync', to, m, ts: isNumber(ts) ? ts : Date.now() } : ignored;
    }
    case 'acct':
      return readAccount(value) ?? ignored;
    default:
      return ignored;
  }
}

function readMessage({ id, body, sc, ot, rs, dm, fw }: Fields): Envelope | undefined {
  if (!isText(id) || !isText(body)) return undefined;
  return tidy({ k: 'm', id, body, sc: textOr(sc, undefined), ot: one(ot), rs: one(rs), dm: positive(dm), fw: one(fw) });
}

function readMediaChunk(value: Fields): Envelope | undefined {
  const { id, seq, total, mime, data, ot, dm, fw, g } = value;
  if (!isText(id) || !isNumber(seq) || !isNumber(total) || !isText(mime) || !isText(data)) return undefined;
  const known = { ot: one(ot), dm: positive(dm), fw: one(fw), g: isFilled(g) ? g : undefined };
  return tidy({ ...value, ...known } as Envelope);
}

function readSubject({ v, origin, subject, ref, ts }: Fields): Envelope | undefined {
  if (v !== 1 || (origin !== 'hand' && origin !== 'shout') || !isNumber(ts)) return undefined;
  if (subject !== null && !isText(subject)) return undefined;
  return tidy({ k: 'subj', v, origin, subject, ref: textOr(ref, undefined), ts });
}

function readAccount(value: Fields): Envelope | undefined {
  const { t, total, c, to, m, g, gid, member, chains } = value;
  switch (t) {
    case 'begin':
      return isNumber(total) ? { k: 'acct', t, total } : undefined;
    case 'done':
      return { k: 'acct', t };
    case 'contact':
      return isRecord(c) && isText(c.userId) && isText(c.handle)
        ? { k: 'acct', t, c: c as unknown as ContactSyncRecord }
        : undefined;
    case 'gmeta':
      return isRecord(g) && isText(g.id) && isText(g.owner) && Array.isArray(g.members)
        ? { k: 'acct', t, g: g as unknown as GroupRecord }
        : undefined;
    case 'grecv':
      return isText(gid) && isText(member) && isRecord(chains)
        ? { k: 'acct', t, gid, member, chains: chains as Record<string, ReceivingChain> }
        : undefined;
  }
  const history = readHistory(value);
  if (!history) return undefined;
  const sender = textOr(value.sender, undefined);
  if (t === 'm' && isText(to) && isText(m)) return tidy({ k: 'acct', t, to, m, ...history });
  if (t === 'x' && isText(to) && isText(c)) return tidy({ k: 'acct', t, to, c, ...history });
  if (t === 'gm' && isText(gid) && isText(m)) return tidy({ k: 'acct', t, gid, m, sender, ...history });
  if (t === 'gx' && isText(gid) && isText(c)) return tidy({ k: 'acct', t, gid, c, sender, ...history });
  return undefined;
}

function readHistory({ out, ts, st }: Fields): History | undefined {
  if ((out !== 0 && out !== 1) || !isNumber(ts)) return undefined;
  const settled: SettledStatus[] = ['sent', 'delivered', 'read', 'failed'];
  return { out, ts, st: settled.find((status) => status === st) };
}

/** What one-to-one and group calls have in common. */
function readConnection({ t, sdp, cand, mid, idx }: Fields): Description | Candidate | undefined {
  if ((t === 'offer' || t === 'answer') && isText(sdp)) return { t, sdp };
  if (t === 'ice' && isText(cand)) return { t, cand, mid: textOr(mid, null), idx: isNumber(idx) ? idx : null };
  return undefined;
}

export function parseCallSignal(value: unknown): CallSignal | undefined {
  if (!isRecord(value) || !isFilled(value.cid)) return undefined;
  const { t, cid } = value;
  if (t === 'bye' || t === 'decline' || t === 'busy') return { t, cid };
  const connection = readConnection(value);
  return connection && { cid, ...connection };
}

export function parseGroupCallSignal(value: unknown): GroupCallSignal | undefined {
  if (!isRecord(value) || !isFilled(value.gcid)) return undefined;
  const { t, gcid, g } = value;
  if (t === 'invite') return isFilled(g) ? { t, gcid, g } : undefined;
  if (t === 'join' || t === 'leave') return { t, gcid };
  const connection = readConnection(value);
  return connection && { gcid, ...connection };
}

function parseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch {
    return undefined;
  }
}

export const randomDigits = (count: number) => Math.random().toString(36).slice(2).padEnd(count, '0').slice(0, count);

export const newMsgId = () => Date.now().toString(36) + randomDigits(6);
export const newCallId = () => `${Date.now().toString(36)}-${randomDigits(8)}`;

export const STATUS_RANK: Record<Status, number> = { sending: -2, failed: -1, sent: 0, delivered: 1, read: 2 };

/** Whether a message may go from one status to another by itself; it never goes back. */
export const advances = (current: Status | undefined, next: Status) =>
  STATUS_RANK[next] > STATUS_RANK[current ?? 'sent'];

export const statusForKind = (kind: string): Status => (kind === 'r' ? 'read' : 'delivered');

interface GroupBody {
  text: string;
  dm?: number;
  fw?: boolean;
}

/** A group text is sent bare. With a timer or a mark it is wrapped, and so is a text that looks wrapped itself. */
export function encodeGroupBody(text: string, dm?: number, forwarded?: boolean): string {
  if (!positive(dm) && !forwarded && decodeGroupBody(text).text === text) return text;
  return JSON.stringify({ b: text, dm: positive(dm), fw: flag(forwarded) });
}

export function decodeGroupBody(text: string): GroupBody {
  const value = parseJson(text);
  if (!isRecord(value) || !isText(value.b)) return { text };
  return tidy({ text: value.b, dm: positive(value.dm), fw: value.fw === 1 || undefined });
}
