import {
  acctContactEnvelope,
  acctGroupMediaChunkEnvelope,
  acctGroupMetaEnvelope,
  acctGroupRecvEnvelope,
  acctGroupTextEnvelope,
  acctMediaChunkEnvelope,
  acctTextEnvelope,
  type ContactSyncRecord,
  type GroupRecord,
  mediaChunkEnvelope,
  messageEnvelope,
  type ReceivingChain,
  type SettledStatus,
} from './envelope';
import { chunkBase64 } from './media';
import type { Status } from './messages';

/** Photos and recordings older than this stay behind; texts of any age are handed over. */
const MEDIA_WINDOW_MS = 90 * 24 * 60 * 60 * 1000;

export interface BackfillMessage {
  id: string;
  out: boolean;
  ts: number;
  text: string;
  status?: Status;
  media?: { mime: string; b64: string; name?: string; durationMs?: number };
  oneTime?: boolean;
  spent?: boolean;
  forwarded?: boolean;
  expiresAt?: number;
  system?: string;
  /** Who wrote it, in groups. */
  sender?: string;
}

export type NamedGroup = GroupRecord & { name?: string };
type Chains = Record<string, ReceivingChain>;

interface Sent {
  out: 0 | 1;
  ts: number;
  st?: SettledStatus;
}

/** One step of a transfer; an interrupted transfer goes on after its last whole item. */
export type BackfillItem = { frames: number } & (
  | { kind: 'contact'; c: ContactSyncRecord }
  | ({ kind: 'text'; to: string; inner: string } & Sent)
  | ({ kind: 'media'; to: string; chunks: string[] } & Sent)
  | { kind: 'gmeta'; g: NamedGroup }
  | { kind: 'grecv'; gid: string; member: string; chains: Chains }
  | ({ kind: 'gtext'; gid: string; sender?: string; inner: string } & Sent)
  | ({ kind: 'gmedia'; gid: string; sender?: string; chunks: string[] } & Sent)
);

/** Contacts, then conversations, in an order that the data alone decide. */
export function enumerateBackfill(
  contacts: ContactSyncRecord[],
  messagesByPeer: ReadonlyMap<string, BackfillMessage[]>,
  snapshot: number,
  now = Date.now(),
): BackfillItem[] {
  const items: BackfillItem[] = sortBy(contacts, (contact) => contact.userId).map((c) => ({
    kind: 'contact',
    frames: 1,
    c,
  }));
  for (const [to, messages] of sortBy(messagesByPeer, ([peer]) => peer)) {
    for (const message of keptMessages(messages, snapshot, now)) {
      const sent = sentAs(message);
      const { out, ts, st } = sent;
      if (message.media?.b64) {
        const chunks = mediaEnvelopes(message, now, message.oneTime).map((c) =>
          acctMediaChunkEnvelope(to, out, c, ts, st),
        );
        items.push({ kind: 'media', frames: chunks.length, to, ...sent, chunks });
      } else {
        items.push({ kind: 'text', frames: 1, to, ...sent, inner: textEnvelope(message, now, message.oneTime) });
      }
    }
  }
  return items;
}

/** Each group with the keys to read its members' coming messages, then its conversation. */
export function enumerateGroupBackfill(
  groups: NamedGroup[],
  messagesByGroup: ReadonlyMap<string, BackfillMessage[]>,
  snapshot: number,
  now = Date.now(),
  receivingChains: Record<string, Record<string, Chains>> = {},
): BackfillItem[] {
  const items: BackfillItem[] = [];
  for (const g of sortBy(groups, (group) => group.id)) {
    const gid = g.id;
    items.push({ kind: 'gmeta', frames: 1, g });
    for (const [member, chains] of sortBy(Object.entries(receivingChains[gid] ?? {}), ([id]) => id)) {
      if (Object.keys(chains).length > 0) items.push({ kind: 'grecv', frames: 1, gid, member, chains });
    }
    for (const message of keptMessages(messagesByGroup.get(gid) ?? [], snapshot, now)) {
      const sent = sentAs(message);
      const { out, ts, st } = sent;
      const { sender } = message;
      if (message.media?.b64) {
        const chunks = mediaEnvelopes(message, now).map((c) =>
          acctGroupMediaChunkEnvelope(gid, out, c, ts, sender, st),
        );
        items.push({ kind: 'gmedia', frames: chunks.length, gid, sender, ...sent, chunks });
      } else {
        items.push({ kind: 'gtext', frames: 1, gid, sender, ...sent, inner: textEnvelope(message, now) });
      }
    }
  }
  return items;
}

/** The envelopes of one item, in the order in which they are sent. */
export function itemFrames(item: BackfillItem): string[] {
  switch (item.kind) {
    case 'contact':
      return [acctContactEnvelope(item.c)];
    case 'text':
      return [acctTextEnvelope(item.to, item.out, item.inner, item.ts, item.st)];
    case 'gmeta':
      return [acctGroupMetaEnvelope(item.g)];
    case 'grecv':
      return [acctGroupRecvEnvelope(item.gid, item.member, item.chains)];
    case 'gtext':
      return [acctGroupTextEnvelope(item.gid, item.out, item.inner, item.ts, item.sender, item.st)];
    case 'media':
    case 'gmedia':
      return item.chunks;
  }
}

export const totalFrames = (items: BackfillItem[]) => items.reduce((total, item) => total + item.frames, 0);

/** Whatever the new device may still show, oldest first. */
function keptMessages(messages: BackfillMessage[], snapshot: number, now: number) {
  const kept = messages.filter(({ ts, text, status, media, oneTime, out, spent, expiresAt, system }) => {
    if (ts > snapshot || system || status === 'failed') return false;
    if (oneTime && (spent || !out)) return false;
    if (expiresAt !== undefined && expiresAt <= now) return false;
    return media?.b64 ? ts >= snapshot - MEDIA_WINDOW_MS : text !== '';
  });
  return sortBy(kept, (message) => message.id).sort((a, b) => a.ts - b.ts);
}

function sentAs({ out, ts, status }: BackfillMessage): Sent {
  return { out: out ? 1 : 0, ts, st: status === 'sending' ? undefined : status };
}

const secondsLeft = ({ expiresAt }: BackfillMessage, now: number) =>
  expiresAt ? Math.ceil((expiresAt - now) / 1000) : 0;

const textEnvelope = (message: BackfillMessage, now: number, oneTime?: boolean) =>
  messageEnvelope(message.id, message.text, undefined, oneTime, false, secondsLeft(message, now), message.forwarded);

function mediaEnvelopes(message: BackfillMessage, now: number, oneTime?: boolean): string[] {
  const { id, media, forwarded } = message;
  const chunks = chunkBase64(media?.b64 ?? '');
  return chunks.map((data, seq) =>
    mediaChunkEnvelope({
      id,
      seq,
      total: chunks.length,
      mime: media?.mime ?? '',
      data,
      name: media?.name || undefined,
      dur: media?.durationMs || undefined,
      ot: oneTime ? 1 : undefined,
      dm: secondsLeft(message, now) || undefined,
      fw: forwarded ? 1 : undefined,
    }),
  );
}

function sortBy<Value>(values: Iterable<Value>, key: (value: Value) => string): Value[] {
  return [...values].sort((a, b) => (key(a) < key(b) ? -1 : key(a) > key(b) ? 1 : 0));
}
