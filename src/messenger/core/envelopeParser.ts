import { parseJson } from '#/api/http';
import { isRecord } from '#/api/records';
import {
  type CallSignal,
  type Candidate,
  type ContactSyncRecord,
  type Description,
  type Envelope,
  GROUP_CHANGES,
  type GroupCallSignal,
  type GroupCiphertext,
  type GroupRecord,
  type GroupUpdate,
  type History,
  type ReceivingChain,
  type SenderKeyDistribution,
  type SettledStatus,
} from './envelope';
import { type Fields, isText, positive, tidy } from './fields';
import { newMsgId } from './messages';

const isFilled = (value: unknown): value is string => isText(value) && value !== '';
const isNumber = (value: unknown): value is number => typeof value === 'number';
const one = (value: unknown) => (value === 1 ? 1 : undefined);
const textOr = <Other>(value: unknown, other: Other) => (isText(value) ? value : other);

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

/** Undefined when the text is to be shown as it is. */
function readEnvelope(value: Fields): Envelope | undefined {
  const kind = value.k as Envelope['k'];
  switch (kind) {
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
      const kind = GROUP_CHANGES.find((change) => change === u.kind) ?? 'unknown';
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
    case 'ignore':
      return ignored;
    default:
      // A newer version's kind. One of this version without a case above does not compile.
      kind satisfies never;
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

/** The fields shared by signals of one-to-one and group calls. */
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
