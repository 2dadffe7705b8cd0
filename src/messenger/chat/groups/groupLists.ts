/*
 * Derives what a list of groups shows from the stored groups, rows, read marks and given names.
 * `summarise` works out one group, `summaryOf` wraps it in watches, and `groupList` gathers and
 * sorts the results. Nothing is kept here: the reads go to the store, and so do the two actions.
 */
import { clockTime, shownTime } from '../conversations';
import type { EngineContext } from '../engineContext';
import type { GroupSummary } from '../records';
import { createWatches } from '../store/watch';

const SHOWN_MEMBERS = 4;

/** Group summaries, and the names that this account gives to groups. */
export function createGroupLists({ me, store }: EngineContext) {
  const { groups, byGroup, groupNames, groupRead, groupInvites } = store;
  // An empty id gives an empty name, and a group that was given none is called 'Group'.
  const groupName = (group: string) => (group ? (groupNames.get(group) ?? 'Group') : '');

  function summarise(id: string): GroupSummary | undefined {
    const group = groups.get(id);
    if (!group) return undefined;
    const rows = byGroup.rows(id);
    const last = rows.at(-1);
    // Without a read mark, every incoming row with a time above 0 counts as unread.
    const readAt = groupRead.get(id) ?? 0;
    return {
      id,
      name: groupName(id),
      memberCount: group.members.length,
      memberIds: group.members.filter((member) => member !== me).slice(0, SHOWN_MEMBERS),
      isOwner: group.owner === me,
      preview: last ? last.text : 'No messages yet',
      time: last ? clockTime(shownTime(last)) : '',
      ts: last?.ts ?? group.createdAt,
      shownAt: last ? shownTime(last) : group.createdAt,
      unread: rows.filter((row) => !row.out && row.ts > readAt).length,
      lastOut: last?.out === true,
    };
  }
  const summaryOf = createWatches(summarise);

  return {
    reads: {
      get groupsEnabled() {
        return store.groupsEnabled.get();
      },
      groups: () => groups.entries().map(([, group]) => group),
      groupFor: (group: string) => groups.get(group),
      groupMessagesFor: (group: string) => byGroup.rows(group),
      groupName,
      // Newest first. Where a group has no summary, the empty array makes `flatMap` leave it out.
      // A group without rows is sorted by its `createdAt`.
      groupList: () =>
        groups
          .ids()
          .flatMap((group) => summaryOf(group) ?? [])
          .sort((a, b) => b.ts - a.ts),
      groupInvites: () =>
        groupInvites.entries().map(([id, { owner, members }]) => ({ id, owner, memberCount: members.length })),
    },

    actions: {
      // A name of spaces alone is trimmed to nothing and deletes the given one, so 'Group' is
      // shown again.
      nameGroup(group: string, name: string) {
        const given = name.trim();
        if (given) groupNames.set(group, given);
        else groupNames.delete(group);
      },

      setGroupsEnabled: (on: boolean) => store.setSetting('groupsEnabled', on),
    },
  };
}
