import {
  applyAdd,
  applyRemove,
  applyTransfer,
  createGroup,
  MAX_GROUP_MEMBERS,
  type RekeyPlan,
  updateFor,
} from '../../core/crypto/groupRules';
import { type GroupChange, type GroupRecord, groupUpdateEnvelope } from '../../core/envelope';
import { newMsgId } from '../../core/messages';
import type { EngineContext } from '../engineContext';
import type { GroupSending } from './groupSending';

/** Greater than the epoch of any change: nothing comes after the end of a group. */
export const lastEpoch = Number.MAX_SAFE_INTEGER;

/** What waits for a group to be joined, for a member to be listed or for a key. */
export const groupTopic = (group: string) => `group ${group}`;

export const isGroupMember = (group: GroupRecord | undefined, user: string) =>
  group !== undefined && (group.owner === user || group.members.includes(user));

export type Membership = ReturnType<typeof createMembership>;

/** Who is in which group. Every change raises the group's epoch, and the record with the highest one holds. */
export function createMembership(context: EngineContext, sending: GroupSending) {
  const { me, store, now } = context;
  const { groups, byGroup, groupInvites, groupsEnded, groupKeys, waiting } = store;

  const others = (group: GroupRecord) => group.members.filter((member) => member !== me);

  function tell(group: GroupRecord, kind: GroupChange, receivers: string[], subject?: string) {
    sending.fanOut(receivers, { envelope: groupUpdateEnvelope(updateFor(group, kind, subject)) });
  }

  function rekey(group: string, plan: RekeyPlan, change: string) {
    if (plan.distributeTo.length === 0 && !plan.rotate) return;
    sending
      .runRekeyPlan(group, me, plan)
      .catch(() => context.manager().reportRateLimited('skdm_distribution_failed', 'peer', { change }));
  }

  /**
   * Takes a newer record. Those who left must not read what comes, and newcomers need the key: also somebody who left
   * and came back between the two records, and has forgotten it.
   */
  function adopt(next: GroupRecord, change: string, added?: string) {
    const held = groups.get(next.id);
    groups.set(next.id, next);
    if (held) {
      const hasLeft = held.members.some((member) => !next.members.includes(member));
      const isNew = (member: string) => member === added || !held.members.includes(member);
      rekey(next.id, { rotate: hasLeft, distributeTo: others(next).filter((one) => hasLeft || isNew(one)) }, change);
    }
    retryWaiting(next.id);
  }

  /** An addition that a later change has overtaken. */
  function handKeyAgain(group: GroupRecord, member: string) {
    if (others(group).includes(member)) rekey(group.id, { rotate: false, distributeTo: [member] }, 'update');
  }

  function retryWaiting(group: string) {
    waiting.retry(groupTopic(group), (from, text) => context.receiveAgain(from, text));
  }

  /**
   * Invitations up to this epoch are over, also those that are still on their way. What a stranger says about a group
   * concerns the stranger's own invitations only.
   */
  function endInvitations(group: string, epoch: number, by?: string) {
    const id = by === undefined ? group : `${group} ${by}`;
    groupsEnded.set(id, Math.max(epoch, groupsEnded.get(id) ?? -1));
    if ((groupInvites.get(group)?.epoch ?? epoch) <= epoch) groupInvites.delete(group);
  }

  const isOver = (group: string, epoch: number, by: string) =>
    [group, `${group} ${by}`].some((id) => epoch <= (groupsEnded.get(id) ?? -1));

  /** Keeps the thread. */
  function forget(group: string, epoch: number) {
    endInvitations(group, epoch);
    groups.delete(group);
    groupKeys.drop(group);
    store.keepGroupKeys();
    waiting.drop(groupTopic(group));
  }

  function drop(group: string, epoch: number) {
    forget(group, epoch);
    byGroup.remove(group);
  }

  /** Does nothing where the rules refuse the change. */
  function change(group: string, apply: (held: GroupRecord) => GroupRecord, kind: GroupChange, subject: string) {
    const held = groups.get(group);
    if (!held) return;
    try {
      const next = apply(held);
      const receivers = new Set([...others(next), ...(subject === me ? [] : [subject])]);
      tell(next, kind, [...receivers], subject);
      adopt(next, kind);
    } catch (error) {
      console.warn('[group] change refused:', error instanceof Error ? error.message : error);
    }
  }

  /** The members' keys stay: they do not hand them out again should a later invitation be accepted. */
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

    /** Somebody's sessions were lost, and with them whatever had not been opened: perhaps keys and changes of groups. */
    informAgain(user: string) {
      for (const [id, group] of groups.entries()) {
        if (user === me || !isGroupMember(group, user)) continue;
        // Nobody is named as new: that would invite somebody again whose leaving is not known yet.
        if (group.owner === me) tell(group, 'add', [user]);
        rekey(id, { rotate: false, distributeTo: [user] }, 'update');
      }
    },

    /** Whether this account left the group, was removed from it or declined to join. */
    hasEnded: (group: string) => groupsEnded.has(group),

    /** The news may come twice, and late: after its sender has joined again. */
    onLeft(group: string, user: string, epoch: number) {
      const id = `${group} left by ${user}`;
      if (epoch <= (groupsEnded.get(id) ?? -1)) return;
      groupsEnded.set(id, epoch);
      removeFromGroup(group, user);
    },
    handKeyAgain,
    retryWaiting,
    removeFromGroup,

    actions: {
      createGroup(members: string[]): string | null {
        const invited = [...new Set(members)].filter((member) => member !== '' && member !== me);
        if (!store.groupsEnabled.get() || invited.length === 0 || invited.length >= MAX_GROUP_MEMBERS) return null;
        const group = createGroup(`grp-${newMsgId()}`, me, invited, now());
        groups.set(group.id, group);
        tell(group, 'create', invited);
        rekey(group.id, { rotate: true, distributeTo: invited }, 'create');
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
        rekey(id, { rotate: true, distributeTo: others(joined) }, 'join');
        retryWaiting(id);
      },

      declineGroupInvite: decline,
    },
  };
}
