import { log } from '#/base/log';
import {
  applyAdd,
  applyRemove,
  applyTransfer,
  createGroup,
  MAX_GROUP_MEMBERS,
  planForAdd,
  planForCreate,
  planForRemoveOrLeave,
  type RekeyPlan,
  updateFor,
} from '../../core/crypto/groupRules';
import {
  type GroupChange,
  type GroupRecord,
  type GroupUpdate,
  groupUpdateEnvelope,
  ignoreEnvelope,
} from '../../core/envelope';
import { newMsgId } from '../../core/messages';
import type { EngineContext } from '../engineContext';
import type { GroupSending } from './groupSending';

/** Greater than the epoch of any change: nothing comes after the end of a group. */
export const lastEpoch = Number.MAX_SAFE_INTEGER;

/** The most ends of unknown groups that are remembered of one person. */
const MOST_ENDS = 100;

/** The topic of envelopes that wait for the group to be joined, for a member or for a key. */
export const groupTopic = (group: string) => `group ${group}`;

export const isGroupMember = (group: GroupRecord | undefined, user: string) =>
  group !== undefined && (group.owner === user || group.members.includes(user));

export type Membership = ReturnType<typeof createMembership>;

/**
 * Group membership. Every change raises the group's epoch; the record with the highest epoch counts. `onMembers` is
 * called when there may be members whose names are not known yet.
 */
export function createMembership(context: EngineContext, sending: GroupSending, onMembers: () => void) {
  const { me, store, now } = context;
  const { groups, byGroup, groupInvites, groupsEnded, groupKeys, toldGroupChanges, waiting } = store;

  const others = (group: GroupRecord) => group.members.filter((member) => member !== me);

  /** The change is kept: whoever has blocked this account misses it, and asks for it when the block has ended. */
  function tell(group: GroupRecord, kind: GroupChange, receivers: string[], subject?: string) {
    const update = updateFor(group, kind, subject);
    if (kind === 'remove') toldGroupChanges.set(`${group.id} ${subject}`, { update, receivers: [subject ?? ''] });
    toldGroupChanges.set(group.id, { update, receivers });
    // Leaving is told last: members take no texts from somebody who has left.
    sending.fanOut(receivers, { envelope: groupUpdateEnvelope(update), isLast: kind === 'leave' });
  }

  function rekey(group: string, plan: RekeyPlan, change: string) {
    if (plan.distributeTo.length === 0 && !plan.rotate) return;
    sending
      .runRekeyPlan(group, plan)
      .catch(() => context.manager().reportRateLimited('skdm_distribution_failed', 'peer', { change }));
  }

  /**
   * Stores a newer record. Makes a new key if somebody has left, and sends the key to new members. `added` also gets it
   * when both records list it: the member may have left and come back in between.
   */
  function adopt(next: GroupRecord, change: string, added?: string) {
    const held = groups.get(next.id);
    groups.set(next.id, next);
    if (held) {
      const hasLeft = held.members.some((member) => !next.members.includes(member));
      const newcomers = others(next).filter((member) => member === added || !held.members.includes(member));
      const plan = hasLeft ? planForRemoveOrLeave(me, next) : { rotate: false, distributeTo: newcomers };
      rekey(next.id, plan, change);
    }
    retryWaiting(next.id);
    onMembers();
  }

  /** For an addition that arrives after a later change: the new member still needs the key. */
  function handKeyAgain(group: GroupRecord, member: string) {
    if (others(group).includes(member)) rekey(group.id, planForAdd(me, group, member), 'update');
  }

  function retryWaiting(group: string) {
    const retried = waiting.retry(groupTopic(group), context.receiveAgain);
    retried.catch((error) => context.isClosed() || log.error('group', 'what waits cannot be read', error));
  }

  /**
   * Ignores invitations up to this epoch, also those that arrive later. With `by`, only invitations of that user: for
   * notices from people who may not own the group.
   */
  function endInvitations(group: string, epoch: number, by?: string) {
    const id = by === undefined ? group : `${group} ${by}`;
    if (by !== undefined && !groupsEnded.has(id)) makeRoomForEnds(by);
    groupsEnded.set(id, Math.max(epoch, groupsEnded.get(id) ?? -1));
    if ((groupInvites.get(group)?.epoch ?? epoch) <= epoch) groupInvites.delete(group);
  }

  /** Anybody can report the end of invented groups, so only the latest reports of each person are kept. */
  function makeRoomForEnds(by: string) {
    const told = groupsEnded.ids().filter((id) => id.endsWith(` ${by}`) && !id.endsWith(` left by ${by}`));
    for (const oldest of told.slice(0, Math.max(0, told.length + 1 - MOST_ENDS))) groupsEnded.delete(oldest);
  }

  const isOver = (group: string, epoch: number, by: string) =>
    [group, `${group} ${by}`].some((id) => epoch <= (groupsEnded.get(id) ?? -1));

  /**
   * Removes the group but keeps its thread. The members' keys and what waits stay, too, since they do not come again:
   * they may have overtaken a new invitation, and some members may never hear that this account was away.
   */
  function forget(group: string, epoch: number) {
    endInvitations(group, epoch);
    groups.delete(group);
    groupKeys.dropOwn(group);
    store.keepGroupKeys();
  }

  function drop(group: string, epoch: number) {
    if (epoch === lastEpoch) groupKeys.drop(group);
    forget(group, epoch);
    waiting.drop(groupTopic(group));
    // A last text, written just before leaving, still goes out.
    byGroup.remove(group, true);
  }

  /** Applies an owner's change and tells the members. Does nothing when the rules refuse it. */
  function change(group: string, apply: (held: GroupRecord) => GroupRecord, kind: GroupChange, subject: string) {
    const held = groups.get(group);
    if (!held) return;
    try {
      const next = apply(held);
      const receivers = new Set([...others(next), ...(subject === me ? [] : [subject])]);
      tell(next, kind, [...receivers], subject);
      adopt(next, kind);
    } catch (error) {
      log.warn('group', 'change refused', error);
    }
  }

  /** Keeps the members' keys: they are not sent again if a later invitation is accepted. */
  function decline(group: string) {
    const invite = groupInvites.get(group);
    if (!invite) return;
    endInvitations(group, invite.epoch);
    waiting.drop(groupTopic(group));
  }

  const removeFromGroup = (group: string, user: string) =>
    change(group, (held) => applyRemove(held, me, user), 'remove', user);

  return {
    adopt,
    forget,
    drop,
    endInvitations,
    isOver,
    isInGroupWith: (user: string) => groups.entries().some(([, group]) => isGroupMember(group, user)),

    /**
     * Sends somebody the group records and keys again after a new session, since unread ones were lost, and what this
     * account has changed last, also to the one whom it removed.
     */
    informAgain(user: string) {
      const sayAgain = (update: GroupUpdate) => sending.fanOut([user], { envelope: groupUpdateEnvelope(update) });
      for (const [, { update, receivers }] of toldGroupChanges.entries()) {
        const group = groups.get(update.id);
        const isLatest = (group?.epoch ?? update.epoch) <= update.epoch;
        const isStillOut = update.kind === 'remove' && update.subject === user && !group?.members.includes(user);
        if (receivers.includes(user) && (isLatest || isStillOut)) sayAgain(update);
      }
      for (const [id, group] of groups.entries()) {
        if (user === me || !isGroupMember(group, user)) continue;
        // Without a subject, so that a member who has left, unknown to the owner, is not invited again.
        if (group.owner === me) sayAgain(updateFor(group, 'add'));
        rekey(id, planForAdd(me, group, user), 'update');
      }
    },

    /** A member's new phone knows neither groups nor keys. The record of the group reaches it as an invitation. */
    onNewPhone(user: string) {
      for (const id of groups.ids()) groupKeys.noteLost(id, user);
      this.informAgain(user);
    },

    /**
     * With a new session, somebody sends the keys and changes of common groups again, and the texts that never arrived.
     * During a block the back end drops all of them.
     */
    async askForNews(user: string) {
      await context.manager().renewSessions(user);
      await context.send(user, ignoreEnvelope());
    },

    /** Whether this account left the group, was removed from it or declined to join. */
    hasEnded: (group: string) => groupsEnded.has(group),

    /** Ignores repeated and late notices, which may arrive after the sender has joined again. */
    onLeft(group: string, user: string, epoch: number) {
      const id = `${group} left by ${user}`;
      if (epoch <= (groupsEnded.get(id) ?? -1)) return;
      groupsEnded.set(id, epoch);
      removeFromGroup(group, user);
    },
    handKeyAgain,
    retryWaiting,
    removeFromGroup,

    /** This account told the owner that it leaves, but the group had a new owner by then, who is told now. */
    leaveNewOwner(from: string, handedOver: GroupUpdate) {
      const told = toldGroupChanges.get(handedOver.id);
      const hasLeft = told?.update.kind === 'leave' && told.receivers.includes(from);
      if (hasLeft && handedOver.members.includes(me)) tell(handedOver, 'leave', [handedOver.owner], me);
    },

    actions: {
      createGroup(members: string[]): string | null {
        const invited = [...new Set(members)].filter((member) => member !== '' && member !== me);
        if (!store.groupsEnabled.get() || invited.length === 0 || invited.length >= MAX_GROUP_MEMBERS) return null;
        const group = createGroup(`grp-${newMsgId()}`, me, invited, now());
        groups.set(group.id, group);
        tell(group, 'create', invited);
        rekey(group.id, planForCreate(me, group), 'create');
        return group.id;
      },

      addToGroup: (group: string, user: string) => {
        if (user) change(group, (held) => applyAdd(held, me, user), 'add', user);
      },

      removeFromGroup,

      leaveGroup(group: string) {
        const held = groups.get(group);
        if (!held) return;
        if (held.owner === me) {
          tell(held, 'dissolve', others(held));
          drop(group, lastEpoch);
        } else {
          tell(held, 'leave', [held.owner], me);
          drop(group, held.epoch);
        }
      },

      transferOwnership: (group: string, user: string) =>
        change(group, (held) => applyTransfer(held, me, user), 'transfer', user),

      acceptGroupInvite(group: string) {
        const invite = groupInvites.get(group);
        if (!invite) return;
        const { id, owner, members, epoch, createdAt } = invite;
        if (members.length > MAX_GROUP_MEMBERS || !members.includes(me)) return decline(group);
        const joined = { id, owner, members: [...new Set(members)].sort(), epoch, createdAt };
        groupInvites.delete(group);
        groups.set(id, joined);
        rekey(id, planForCreate(me, joined), 'join');
        retryWaiting(id);
        onMembers();
      },

      declineGroupInvite: decline,
    },
  };
}
