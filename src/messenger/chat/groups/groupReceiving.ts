import { ignoreFailure } from '#/base/inBackground';
import { log } from '#/base/log';
import { applyUpdate, MAX_GROUP_MEMBERS } from '../../core/crypto/groupRules';
import type { Envelope, GroupCiphertext, GroupRecord, GroupUpdate } from '../../core/envelope';
import { decodeGroupBody } from '../../core/groupBody';
import type { EngineContext } from '../engineContext';
import type { Reading } from '../reading';
import type { ChatMessage } from '../records';
import type { HeldEnvelope, WaitingRoom } from '../store/waitingEnvelopes';
import { checkGroupEnvelope, type GroupEnvelope, isId } from './checkedEnvelope';
import type { GroupSending } from './groupSending';
import { groupTopic, isGroupMember, lastEpoch, type Membership } from './membership';

export type GroupReceiving = ReturnType<typeof createGroupReceiving>;

const textId = ({ g, from, kid, n }: GroupCiphertext) => `${g}:${from}:${kid}:${n}`;
const placeholderId = (id: string) => `udec:${id}`;

/** What one sender may have waiting: texts for a key, and parts of files for a group. */
const MOST_TEXTS = 100;
const MOST_PARTS = { count: 64, characters: 8_000_000 };
/** Keys and changes that wait until their sender is listed, and invitations that nobody has answered. */
const MOST_NEWS = 20;

/** How long a text waits for its key before the sender is asked for it. */
const KEY_LIMIT_MS = 60_000;

/**
 * Receives keys, texts, files and membership changes of groups, in any order. What arrives before the invitation was
 * accepted, the sender was listed or the key arrived is stored until then.
 */
export function createGroupReceiving(
  context: EngineContext,
  { groupSending, membership, reading }: { groupSending: GroupSending; membership: Membership; reading: Reading },
) {
  const { me, store, now } = context;
  const { groups, byGroup, groupInvites, groupKeys, archived, blocked, waiting } = store;

  /** Groups, each with a member who was asked for the key. */
  const asked = new Set<string>();

  const report = (name: string, detail = {}) => context.manager().reportRateLimited(name, 'peer', detail);

  /** Whether the sender is a known member of the group. If not, the envelope is stored until that changes. */
  function isReady(group: string, id: string, envelope: HeldEnvelope, room: WaitingRoom): boolean {
    const held = groups.get(group);
    if (isGroupMember(held, envelope.from)) return true;
    if (held) report('group_sender_not_member');
    waiting.hold(groupTopic(group), id, envelope, room);
    return false;
  }

  function onKey(from: string, { g, from: owner, d }: Extract<Envelope, { k: 'gsk' }>, text: string) {
    if (owner !== from) return;
    const group = groups.get(g);
    const beginning = `key ${from} `;
    if (group && !isReady(g, beginning + d.keyId, { from, text }, { beginning, count: MOST_NEWS })) return;
    if (!group && (blocked.has(from) || !store.groupsEnabled.get())) return;
    groupKeys.accept(g, from, d);
    store.keepGroupKeys();
    if (group) membership.retryWaiting(g);
  }

  function fileText(message: GroupCiphertext, id: string, sentAt?: number) {
    const { g, from } = message;
    const { text, dm, fw } = decodeGroupBody(groupKeys.decrypt(message, true));
    const isOwn = from === me;
    const row: ChatMessage = {
      id,
      text,
      out: isOwn,
      ts: reading.arrivalTime(g),
      ...(sentAt !== undefined && { sentAt }),
      sender: from,
      ...(isOwn && { status: 'sent' }),
      ...(dm && { expiresAt: now() + dm * 1000 }),
      ...(fw && { forwarded: true }),
    };
    byGroup.removeRows((held) => held.id === placeholderId(id), g);
    byGroup.append(g, row);
    if (isOwn) return;
    archived.delete(g);
    reading.sendReceipt(from, 'd', [id]);
  }

  /** Deletes the message key once the text is stored. */
  async function forgetKey(message: GroupCiphertext) {
    await store.stored();
    groupKeys.filed(message);
    await store.keepGroupKeys();
  }

  function onText(from: string, message: GroupCiphertext, text: string, sentAt?: number) {
    if (message.from !== from || blocked.has(from)) return;
    const { g } = message;
    const id = textId(message);
    if (byGroup.has(g, id)) {
      if (from !== me) reading.sendReceipt(from, 'd', [id]);
      return;
    }
    const room = { beginning: id.slice(0, id.lastIndexOf(':') + 1), count: MOST_TEXTS };
    const envelope = { from, text, sentAt };
    if (!isReady(g, id, envelope, room) || groupKeys.wasOpened(message)) return;
    if (waiting.comesBefore(groupTopic(g), id)) return waiting.hold(groupTopic(g), id, envelope);
    if (!groupKeys.canDecrypt(message)) return waiting.hold(groupTopic(g), id, envelope, room);
    try {
      fileText(message, id, sentAt);
      forgetKey(message).catch(ignoreFailure);
    } catch (error) {
      log.warn('group', 'message decrypt failed', error);
      if (byGroup.has(g, placeholderId(id))) return;
      const row = { id: placeholderId(id), text: '', out: false, ts: now(), count: 1 };
      byGroup.append(g, { ...row, system: 'undecryptable' });
    }
  }

  function onInvitation(from: string, update: GroupUpdate, text: string) {
    const { id, owner, members, epoch, kind } = update;
    const held = groupInvites.get(id);
    if (from !== owner || membership.isOver(id, epoch, from)) return;
    if (held && held.owner !== owner) return refuse(from, held, update, text);
    if (held && held.epoch >= epoch) return;
    if (!held && groupInvites.entries().filter(([, invite]) => invite.owner === owner).length >= MOST_NEWS) return;
    // Any change that lists this account replaces a lost invitation, but not after this account has left the group.
    const isForMe = kind === 'add' && update.subject === me;
    const isInvited = isForMe || (!membership.hasEnded(id) && ['create', 'add', 'remove'].includes(kind));
    if ((held || isInvited) && members.includes(me) && store.groupsEnabled.get() && !blocked.has(from))
      groupInvites.set(id, update);
  }

  /** Only the owner may change a group. The sender may be the new one, and the hand-over may arrive later. */
  function refuse(from: string, held: GroupRecord, { id, kind, epoch }: GroupUpdate, text: string) {
    report(groups.has(id) ? 'group_update_refused' : 'group_invite_refused', { kind });
    if (!isGroupMember(held, from) || epoch <= held.epoch) return;
    const beginning = `update ${from} `;
    waiting.hold(groupTopic(id), `${beginning}${epoch} ${kind}`, { from, text }, { beginning, count: MOST_NEWS });
  }

  /** The group was dissolved or this account was removed: invitations up to this change are void. */
  function onEnd(from: string, update: GroupUpdate, text: string) {
    const { id, epoch, kind } = update;
    const group = groups.get(id);
    const held = group ?? groupInvites.get(id);
    if (held && held.owner !== from) return refuse(from, held, update, text);
    const isDissolved = kind === 'dissolve';
    if (!group) return membership.endInvitations(id, isDissolved ? lastEpoch : epoch, from);
    if (isDissolved) membership.drop(id, lastEpoch);
    else if (epoch > group.epoch) membership.forget(id, epoch);
  }

  function onUpdate(from: string, update: GroupUpdate, text: string) {
    const { id, kind, subject, members, epoch } = update;
    if (members.length > MAX_GROUP_MEMBERS) return;
    const held = groups.get(id);
    if (kind === 'leave') {
      if (held?.owner === me && subject === from) membership.onLeft(id, from, epoch);
      return;
    }
    if (kind === 'dissolve' || (kind === 'remove' && subject === me)) return onEnd(from, update, text);
    if (!held) {
      if (kind !== 'transfer') return onInvitation(from, update, text);
      const invite = groupInvites.get(id);
      if (!invite) return membership.leaveNewOwner(from, update);
      if (invite.owner !== from) return refuse(from, invite, update, text);
      if (epoch <= invite.epoch) return;
      groupInvites.set(id, update);
      return membership.retryWaiting(id);
    }
    if (held.owner !== from) return refuse(from, held, update, text);
    const next = applyUpdate(held, update);
    const added = kind === 'add' ? subject : undefined;
    if (next && next !== held) membership.adopt(next, 'update', added);
    else if (added) membership.handKeyAgain(held, added);
  }

  return {
    /** For a part of a file: whether it can be filed now. */
    mayFile(group: string, part: string, envelope: HeldEnvelope) {
      const beginning = `file ${envelope.from} `;
      return isId(group) && isId(part) && isReady(group, beginning + part, envelope, { beginning, ...MOST_PARTS });
    },

    onReceipt(from: string, kind: 'd' | 'r', ids: string[]) {
      const grow = (list: string[] = []) => (list.includes(from) ? list : [...list, from]);
      // Only the ids of groups' messages have colons.
      const rowIds = new Set(ids.filter((id) => id.includes(':')));
      if (rowIds.size === 0) return;
      for (const group of byGroup.ids()) {
        /** Texts that were taken for lost. The app may have ended before they were queued for everybody. */
        const found = new Set<string>();
        byGroup.markRows(group, rowIds, (row) => {
          const deliveredTo = grow(row.deliveredTo);
          const readBy = kind === 'r' ? grow(row.readBy) : row.readBy;
          const isNews = deliveredTo !== row.deliveredTo || readBy !== row.readBy;
          if (!row.out || !isNews) return row;
          const { unconfirmed, ...rest } = row;
          const by = unconfirmed?.by.filter((member) => member !== from) ?? [];
          const left = by.length > 0 && { unconfirmed: { ...unconfirmed, by } };
          const arrived = row.status === 'failed' && { status: 'sent' as const };
          if (arrived && unconfirmed?.envelope) found.add(row.id);
          return { ...rest, ...arrived, deliveredTo, ...(readBy && { readBy }), ...left };
        });
        if (found.size === 0) continue;
        for (const member of groups.get(group)?.members ?? []) groupSending.resendUnconfirmed(member, found);
      }
    },

    /** Removes what somebody who was blocked has waiting. Keys and changes of common groups stay. */
    forgetFrom(user: string) {
      const isNews = (id: string) => id.startsWith('key ') || id.startsWith('update ');
      const joined = new Set(groups.ids());
      const topics = new Set(groups.ids().map(groupTopic));
      waiting.dropFrom(user, (topic, id) => topics.has(topic) && isNews(id));
      for (const [id, { owner }] of groupInvites.entries()) if (owner === user) groupInvites.delete(id);
      groupKeys.dropMember(user, (group) => !joined.has(group));
      store.keepGroupKeys();
    },

    /** The app may have ended while it read what had waited for an invitation or a key. */
    resume() {
      for (const id of groups.ids()) membership.retryWaiting(id);
    },

    /**
     * Run every few seconds while there is a connection. A key that came before this account had joined the group may
     * have been refused. Where a text waits for one, its sender is asked for the key, once.
     */
    askForKeys() {
      for (const [group, record] of groups.entries()) {
        for (const { id, from } of waiting.heldBefore(groupTopic(group), now() - KEY_LIMIT_MS)) {
          const name = `${group} ${from}`;
          if (!id.startsWith(`${group}:`) || !isGroupMember(record, from) || asked.has(name)) continue;
          asked.add(name);
          membership.askForNews(from).catch(() => asked.delete(name));
        }
      }
    },

    receive(from: string, received: GroupEnvelope, sentAt?: number) {
      const envelope = checkGroupEnvelope(received);
      if (!envelope) return;
      const text = JSON.stringify(envelope);
      if (envelope.k === 'gsk') onKey(from, envelope, text);
      else if (envelope.k === 'g') onText(from, envelope.e, text, sentAt);
      else onUpdate(from, envelope.u, text);
    },
  };
}
