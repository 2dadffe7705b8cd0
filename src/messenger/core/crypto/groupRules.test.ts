import type { GroupUpdate } from '../envelope';
import {
  applyAdd,
  applyRemove,
  applyTransfer,
  applyUpdate,
  createGroup,
  planForAdd,
  planForCreate,
  planForRemoveOrLeave,
  updateFor,
} from './groupRules';

const group = createGroup('g', 'bob', ['cleo', 'ann', 'bob', 'ann'], 5);
const full = createGroup('g', 'bob', ['a', 'c', 'd', 'e'], 5);

test('a group has its owner in it, nobody twice, and five people at most', () => {
  expect(group).toEqual({ id: 'g', owner: 'bob', members: ['ann', 'bob', 'cleo'], epoch: 0, createdAt: 5 });
  expect(full.members).toHaveLength(5);
  expect(() => createGroup('g', 'bob', ['a', 'c', 'd', 'e', 'f'], 5)).toThrow(
    '[group] a group can have at most 5 members',
  );
});

test('the owner changes the group, and each change counts', () => {
  expect(applyAdd(group, 'bob', 'bea')).toEqual({ ...group, members: ['ann', 'bea', 'bob', 'cleo'], epoch: 1 });
  expect(applyRemove(group, 'bob', 'ann')).toEqual({ ...group, members: ['bob', 'cleo'], epoch: 1 });
  expect(applyTransfer(group, 'bob', 'ann')).toEqual({ ...group, owner: 'ann', epoch: 1 });
});

test.each([
  [() => applyAdd(group, 'ann', 'dan'), 'only the owner can add members'],
  [() => applyAdd(group, 'bob', 'ann'), 'already a member'],
  [() => applyAdd(full, 'bob', 'f'), 'group is full'],
  [() => applyRemove(group, 'ann', 'cleo'), 'only the owner can remove members'],
  [() => applyRemove(group, 'bob', 'bob'), 'the owner cannot be removed, dissolve instead'],
  [() => applyRemove(group, 'bob', 'dan'), 'not a member'],
  [() => applyTransfer(group, 'ann', 'cleo'), 'only the owner can hand over the group'],
  [() => applyTransfer(group, 'bob', 'dan'), 'the new owner must be a member'],
  [() => applyTransfer(group, 'bob', 'bob'), 'already the owner'],
])('refused: %#', (change, reason) => expect(change).toThrow(`[group] ${reason}`));

test('of the updates that arrive only a newer one counts, and a dissolved group is gone', () => {
  const added = applyAdd(group, 'bob', 'dan');
  const update = updateFor(added, 'add', 'dan');
  expect(update).toEqual({ ...added, kind: 'add', subject: 'dan' });
  expect(updateFor(group, 'dissolve')).not.toHaveProperty('subject');
  expect(applyUpdate(group, update)).toEqual(added);
  expect(applyUpdate(undefined, update)).toEqual(added);
  expect(applyUpdate(added, updateFor(group, 'create'))).toBe(added);
  expect(applyUpdate(added, { ...update, owner: 'eve' })).toBe(added);
  expect(applyUpdate(added, { ...update, epoch: 9, kind: 'unknown' } as GroupUpdate)).toBe(added);
  expect(applyUpdate(added, updateFor(group, 'dissolve'))).toBeUndefined();
});

test('a removal calls for a new key for all, a newcomer only for the present one', () => {
  expect(planForCreate('bob', group)).toEqual({ rotate: true, distributeTo: ['ann', 'cleo'] });
  expect(planForRemoveOrLeave('ann', group)).toEqual({ rotate: true, distributeTo: ['bob', 'cleo'] });
  expect(planForAdd('bob', group, 'cleo')).toEqual({ rotate: false, distributeTo: ['cleo'] });
  expect(planForAdd('cleo', group, 'cleo')).toEqual({ rotate: true, distributeTo: ['ann', 'bob'] });
});
