import type { GroupChange, GroupRecord, GroupUpdate } from '../envelope';

export const MAX_GROUP_MEMBERS = 5;

/** Which own key the others need after a change. */
export interface RekeyPlan {
  /** Make a new own key first. */
  rotate: boolean;
  distributeTo: string[];
}

const sorted = (members: string[]) => [...new Set(members)].sort();

function refuseIf(refused: boolean, reason: string) {
  if (refused) throw new Error(`[group] ${reason}`);
}

export function createGroup(id: string, owner: string, others: string[], createdAt: number): GroupRecord {
  const members = sorted([owner, ...others]);
  refuseIf(members.length > MAX_GROUP_MEMBERS, 'a group can have at most 5 members');
  return { id, owner, members, epoch: 0, createdAt };
}

export function applyAdd(group: GroupRecord, actor: string, member: string): GroupRecord {
  refuseIf(actor !== group.owner, 'only the owner can add members');
  refuseIf(group.members.includes(member), 'already a member');
  refuseIf(group.members.length >= MAX_GROUP_MEMBERS, 'group is full');
  return { ...group, members: sorted([...group.members, member]), epoch: group.epoch + 1 };
}

export function applyRemove(group: GroupRecord, actor: string, member: string): GroupRecord {
  refuseIf(actor !== group.owner, 'only the owner can remove members');
  refuseIf(member === group.owner, 'the owner cannot be removed, dissolve instead');
  refuseIf(!group.members.includes(member), 'not a member');
  return { ...group, members: group.members.filter((other) => other !== member), epoch: group.epoch + 1 };
}

export function applyTransfer(group: GroupRecord, actor: string, owner: string): GroupRecord {
  refuseIf(actor !== group.owner, 'only the owner can hand over the group');
  refuseIf(!group.members.includes(owner), 'the new owner must be a member');
  refuseIf(owner === group.owner, 'already the owner');
  return { ...group, owner, epoch: group.epoch + 1 };
}

/** Takes a change as its sender tells it; who may tell which change is decided before. */
export function applyUpdate(held: GroupRecord | undefined, update: GroupUpdate): GroupRecord | undefined {
  if (update.kind === 'unknown') return held;
  if (update.kind === 'dissolve') return undefined;
  if (held?.id === update.id && held.epoch >= update.epoch) return held;
  const { id, owner, members, epoch, createdAt } = update;
  return { id, owner, members: sorted(members), epoch, createdAt };
}

export function updateFor(group: GroupRecord, kind: GroupChange, subject?: string): GroupUpdate {
  const { id, owner, members, epoch, createdAt } = group;
  return { id, owner, members, epoch, kind, ...(subject && { subject }), createdAt };
}

const othersThan = (me: string, group: GroupRecord) => group.members.filter((member) => member !== me);

export const planForCreate = (me: string, group: GroupRecord): RekeyPlan => ({
  rotate: true,
  distributeTo: othersThan(me, group),
});

/** A newcomer reads what comes after; only a removal calls for a new key. */
export const planForAdd = (me: string, group: GroupRecord, added: string): RekeyPlan =>
  added === me ? planForCreate(me, group) : { rotate: false, distributeTo: [added] };

export const planForRemoveOrLeave = planForCreate;
