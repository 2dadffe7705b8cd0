import type { AccountEnvelope, ContactSyncRecord, History, MediaChunk } from '../../core/envelope';
import { parseEnvelope } from '../../core/envelopeParser';
import type { ChatMedia } from '../../core/media';
import type { Conversations } from '../conversations';
import type { Directory } from '../directory';
import type { EngineContext } from '../engineContext';
import { isGroupMember, type Membership } from '../groups/membership';
import { colorFor, type People, UNKNOWN_HANDLE } from '../people';
import { marksOf } from '../receiving';
import type { BackfillReceiving, ChatMessage, ProvenanceKind } from '../records';
import type { Threads } from '../store/threads';

/** How long the progress of a finished transfer stays on the screen. */
const DONE_SHOWN_MS = 1500;

export type HistoryReceiving = ReturnType<typeof createHistoryReceiving>;
type Assemble = (chunk: MediaChunk) => ChatMedia | undefined;
type Body = Pick<ChatMessage, 'id' | 'text' | 'oneTime' | 'expiresAt' | 'forwarded'> & { media?: ChatMedia };

/** History and contacts that come from another device of this account. */
export function createHistoryReceiving(
  context: EngineContext,
  parts: { conversations: Conversations; directory: Directory; people: People; membership: Membership },
) {
  const { me, store, now } = context;
  const { messages, byGroup, groups, groupNames, groupKeys } = store;
  const { conversations, directory, people, membership } = parts;
  const progress = store.changes.cell<BackfillReceiving | null>(null);

  const report = (name: string, detail: object) => context.seams().onDiagnostic?.(name, { ...detail });

  /** The disappearing time in a history item is the number of seconds that were left when it was sent. */
  function bodyOf(text: string, assemble: Assemble): Body | undefined {
    const inner = parseEnvelope(text);
    if (inner.k === 'm') return { id: inner.id, text: inner.body, ...marksOf(inner, now()) };
    const media = inner.k === 'x' ? assemble(inner) : undefined;
    return media && inner.k === 'x' ? { id: inner.id, text: '', media, ...marksOf(inner, now()) } : undefined;
  }

  const rowOf = ({ media, ...body }: Body, { out, ts }: History): ChatMessage => ({
    ...body,
    out: out === 1,
    ts,
    ...(media && { media: store.files.keep(media) }),
  });

  /** The first row that is newer: history is filed before messages that have arrived meanwhile. */
  const laterRow = (threads: Threads, thread: string, ts: number) =>
    threads.rows(thread).find((row) => row.ts > ts)?.id;

  function onMessage(peer: string, sent: History, body?: Body) {
    if (!body || !peer || peer === me || messages.has(peer, body.id)) return;
    directory.register(peer);
    const status = sent.out ? { status: sent.st ?? 'sent' } : {};
    conversations.file(peer, { ...rowOf(body, sent), ...status }, laterRow(messages, peer, sent.ts));
  }

  function onGroupMessage(group: string, sent: History & { sender?: string }, body?: Body) {
    if (!body || byGroup.has(group, body.id)) return;
    const by = sent.out ? { status: 'sent' as const, sender: me } : { sender: sent.sender };
    byGroup.append(group, { ...rowOf(body, sent), ...by }, laterRow(byGroup, group, sent.ts));
  }

  function onContact(contact: ContactSyncRecord) {
    const { userId, handle, colorIndex = colorFor(userId), avatar, saved, savedAt, name, provenance } = contact;
    if (!userId || userId === me) return;
    const entry = store.peers.get(userId);
    if (!entry || entry.handle === UNKNOWN_HANDLE) {
      people.setPeer(userId, { handle: handle || UNKNOWN_HANDLE, colorIndex, ...(avatar && { photo: avatar }) });
    }
    const held = store.people.get(userId);
    const shownAs = avatar ?? held?.avatar;
    const began = provenance ? { kind: provenance.kind as ProvenanceKind, at: provenance.at } : held?.provenance;
    people.adoptPerson(userId, {
      userId,
      handle: handle || held?.handle || UNKNOWN_HANDLE,
      colorIndex,
      ...(shownAs && { avatar: shownAs }),
      firstContactAt: Math.min(contact.firstContactAt ?? now(), held?.firstContactAt ?? now()),
      lastTalkedAt: Math.max(contact.lastTalkedAt ?? 0, held?.lastTalkedAt ?? 0),
      ...(saved && { saved, savedAt: savedAt ?? held?.savedAt ?? now() }),
      // Somebody who was removed there: the backup does not bring her back.
      ...(!saved && held?.saved !== undefined && { saved: false }),
      ...(name && { name }),
      ...(began && { provenance: began }),
    });
    directory.register(userId);
  }

  /** A record that is not newer than the present one only adds a missing name. */
  function onGroup({ name, ...group }: Extract<AccountEnvelope, { t: 'gmeta' }>['g']) {
    if (name && !groupNames.has(group.id)) groupNames.set(group.id, name);
    const held = groups.get(group.id);
    const isNews = held ? group.epoch > held.epoch : !membership.isOver(group.id, group.epoch, group.owner);
    if (!isNews || !isGroupMember(group, me)) return;
    const { id, owner, epoch, createdAt } = group;
    membership.adopt({ id, owner, members: [...new Set(group.members)].sort(), epoch, createdAt }, 'update');
  }

  function onItem(item: Exclude<AccountEnvelope, { t: 'begin' | 'done' }>, assemble: Assemble) {
    switch (item.t) {
      case 'contact':
        return onContact(item.c);
      case 'm':
        return onMessage(item.to, item, bodyOf(item.m, assemble));
      case 'x':
        return onMessage(item.to, item, bodyOf(item.c, assemble));
      case 'gmeta':
        return onGroup(item.g);
      case 'grecv':
        groupKeys.acceptCarried(item.gid, item.member, item.chains);
        store.keepGroupKeys();
        return membership.retryWaiting(item.gid);
      case 'gm':
        return onGroupMessage(item.gid, item, bodyOf(item.m, assemble));
      case 'gx':
        return onGroupMessage(item.gid, item, bodyOf(item.c, assemble));
    }
  }

  return {
    reads: {
      get backfillRecv() {
        return progress.get();
      },
    },

    receive(envelope: AccountEnvelope, assemble: Assemble) {
      if (envelope.t === 'begin') {
        report('backfill_recv_begin', { total: envelope.total });
        progress.set({ total: envelope.total, received: 0 });
        return;
      }
      const shown = progress.get();
      if (envelope.t === 'done') {
        report('backfill_recv_done', { received: shown?.received ?? 0 });
        if (!shown) return;
        const full = { ...shown, received: shown.total };
        progress.set(full);
        setTimeout(() => progress.get() === full && progress.set(null), DONE_SHOWN_MS);
        return;
      }
      onItem(envelope, assemble);
      if (shown) progress.set({ ...shown, received: shown.received + 1 });
    },
  };
}
