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
} from './envelope';
import { chunkBase64, MEDIA_CHUNK_CHARS } from './media';
import type { Status } from './messages';

/** Photos and recordings older than this stay behind; texts of any age are handed over. */
const MEDIA_WINDOW_MS = 90 * 24 * 60 * 60 * 1000;

export interface BackfillMessage {
  id: string;
  out: boolean;
  ts: number;
  text: string;
  status?: Status;
  /** Its content is read when its turn comes. The size is in bytes. */
  media?: { mime: string; size: number; name?: string; durationMs?: number };
  oneTime?: boolean;
  spent?: boolean;
  forwarded?: boolean;
  expiresAt?: number;
  system?: string;
  /** Who wrote it, in groups. */
  sender?: string;
}

type NamedGroup = GroupRecord & { name?: string };
type Chains = Record<string, ReceivingChain>;

/** One step of a transfer. An interrupted transfer goes on after its last whole item. */
export type BackfillItem<Message extends BackfillMessage> = {
  frames: number;
  /** Its place among all items, which the data alone decide: items are sorted by it. */
  order: string;
} & (
  | { kind: 'contact'; contact: ContactSyncRecord }
  | { kind: 'message'; peer: string; message: Message }
  | { kind: 'group'; group: NamedGroup }
  | { kind: 'groupKeys'; group: string; member: string; chains: Chains }
  | { kind: 'groupMessage'; group: string; message: Message }
);

export interface BackfillSource<Message extends BackfillMessage> {
  contacts: ContactSyncRecord[];
  conversations: Iterable<readonly [peer: string, messages: readonly Message[]]>;
  groups: NamedGroup[];
  groupConversations: Iterable<readonly [group: string, messages: readonly Message[]]>;
  /** By group, member and key id. */
  receivingChains: Record<string, Record<string, Chains>>;
}

/** Contacts, then conversations, then each group with the keys to read its members' coming messages. */
export function enumerateBackfill<Message extends BackfillMessage>(
  { contacts, conversations, groups, groupConversations, receivingChains }: BackfillSource<Message>,
  snapshot: number,
  now: number,
): BackfillItem<Message>[] {
  const items: BackfillItem<Message>[] = [];
  const messagesOf = (messages: readonly Message[]) =>
    messages
      .filter((message) => isKept(message, snapshot, now))
      .map((message) => ({ frames: framesOf(message), message, at: String(message.ts).padStart(15, '0') }));

  for (const contact of contacts) {
    items.push({ kind: 'contact', frames: 1, order: placeOf('0', contact.userId), contact });
  }
  for (const [peer, messages] of conversations) {
    for (const { frames, message, at } of messagesOf(messages)) {
      items.push({ kind: 'message', frames, order: placeOf('1', peer, at, message.id), peer, message });
    }
  }
  const known = new Set(groups.map(({ id }) => id));
  for (const group of groups) {
    items.push({ kind: 'group', frames: 1, order: placeOf('2', group.id, '0'), group });
    for (const [member, chains] of Object.entries(receivingChains[group.id] ?? {})) {
      if (Object.keys(chains).length === 0) continue;
      const order = placeOf('2', group.id, '1', member);
      items.push({ kind: 'groupKeys', frames: 1, order, group: group.id, member, chains });
    }
  }
  for (const [group, messages] of groupConversations) {
    if (!known.has(group)) continue;
    for (const { frames, message, at } of messagesOf(messages)) {
      const order = placeOf('2', group, '2', at, message.id);
      items.push({ kind: 'groupMessage', frames, order, group, message });
    }
  }
  return items.sort((a, b) => (a.order < b.order ? -1 : 1));
}

/** The envelopes of one item, in the order in which they are sent. `b64` is the content of its file, if it has one. */
export function itemFrames(item: BackfillItem<BackfillMessage>, now: number, b64 = ''): string[] {
  switch (item.kind) {
    case 'contact':
      return [acctContactEnvelope(item.contact)];
    case 'group':
      return [acctGroupMetaEnvelope(item.group)];
    case 'groupKeys':
      return [acctGroupRecvEnvelope(item.group, item.member, item.chains)];
    case 'message': {
      const { peer, message } = item;
      const { out, ts, st } = sentAs(message);
      return message.media
        ? mediaEnvelopes(message, b64, now, message.oneTime).map((c) => acctMediaChunkEnvelope(peer, out, c, ts, st))
        : [acctTextEnvelope(peer, out, textEnvelope(message, now, message.oneTime), ts, st)];
    }
    case 'groupMessage': {
      const { group, message } = item;
      const { out, ts, st } = sentAs(message);
      const { sender } = message;
      return message.media
        ? mediaEnvelopes(message, b64, now).map((c) => acctGroupMediaChunkEnvelope(group, out, c, ts, sender, st))
        : [acctGroupTextEnvelope(group, out, textEnvelope(message, now), ts, sender, st)];
    }
  }
}

export const totalFrames = (items: BackfillItem<BackfillMessage>[]) =>
  items.reduce((total, item) => total + item.frames, 0);

/** Ids have no such character, so a shorter one sorts before those that it begins. */
const placeOf = (...parts: string[]) => parts.join('\u0000');

/** Whether the new device may still show it. */
function isKept(message: BackfillMessage, snapshot: number, now: number) {
  const { ts, text, status, media, oneTime, out, spent, expiresAt, system } = message;
  if (ts > snapshot || system || status === 'failed') return false;
  if (oneTime && (spent || !out)) return false;
  if (expiresAt !== undefined && expiresAt <= now) return false;
  return media ? ts >= snapshot - MEDIA_WINDOW_MS : text !== '';
}

const framesOf = ({ media }: BackfillMessage) =>
  media ? Math.max(1, Math.ceil((Math.ceil(media.size / 3) * 4) / MEDIA_CHUNK_CHARS)) : 1;

const sentAs = ({ out, ts, status }: BackfillMessage) => ({
  out: out ? (1 as const) : (0 as const),
  ts,
  st: status === 'sending' ? undefined : status,
});

const secondsLeft = ({ expiresAt }: BackfillMessage, now: number) =>
  expiresAt ? Math.ceil((expiresAt - now) / 1000) : 0;

const textEnvelope = (message: BackfillMessage, now: number, oneTime?: boolean) =>
  messageEnvelope(message.id, message.text, undefined, oneTime, false, secondsLeft(message, now), message.forwarded);

function mediaEnvelopes(message: BackfillMessage, b64: string, now: number, oneTime?: boolean): string[] {
  const { id, media, forwarded } = message;
  const chunks = chunkBase64(b64);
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
