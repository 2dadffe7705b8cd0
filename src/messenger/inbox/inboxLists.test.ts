import type { ConversationSummary, GroupSummary } from '../chat/records';
import { allItems, badgeCounts, inboxOf, unreadItems } from './inboxLists';

const conversation = (userId: string, changes: Partial<ConversationSummary> = {}) =>
  ({
    userId,
    handle: `@${userId}`,
    unread: 0,
    lastInbound: false,
    fromShout: false,
    ...changes,
  }) as ConversationSummary;
const unread = { unread: 1, lastInbound: true };
const shout = { fromShout: true };

function chat({
  conversations = [] as ConversationSummary[],
  requests = [] as ConversationSummary[],
  groups = [] as Partial<GroupSummary>[],
  archived = [] as string[],
  names = {} as Record<string, string>,
}) {
  return {
    conversations: () => conversations,
    requests: () => requests,
    groupList: () => groups as GroupSummary[],
    groupInvites: () => [],
    isArchived: (id: string) => archived.includes(id),
    nameFor: (id: string) => names[id],
    handleFor: (id: string) => `@${id}`,
  };
}

const ids = (items: { id: string }[]) => items.map(({ id }) => id);

test('every thread has one place, and a person who waits for an answer comes first', () => {
  const inbox = chat({
    conversations: [
      conversation('old', unread),
      conversation('told', { unread: 1 }),
      conversation('gone', unread),
      conversation('board', { ...unread, ...shout }),
    ],
    requests: [conversation('new'), conversation('answer', shout)],
    groups: [{ id: 'g', name: 'Tour', unread: 2, memberIds: [] }],
    archived: ['gone', 'new'],
  });
  const lists = inboxOf(inbox);
  expect(ids(allItems(lists, inbox, '  '))).toEqual([
    'archived',
    'search',
    'band waiting',
    'new',
    'old',
    'band groups',
    'g',
    'band rest',
    'told',
  ]);
  expect(ids(unreadItems(lists))).toEqual(['band waiting', 'new', 'old', 'band groups', 'g', 'band rest', 'told']);
  expect(lists).toMatchObject({ archivedCount: 1, unreadTotal: 4 });
});

test('a search finds names and handles, and groups by their members', () => {
  const inbox = chat({
    conversations: [conversation('hannah'), conversation('u2'), conversation('u3')],
    groups: [{ id: 'g', name: 'Flat', unread: 0, memberIds: ['u2'] }],
    names: { u2: 'Anna' },
  });
  expect(ids(allItems(inboxOf(inbox), inbox, ' ANN '))).toEqual(['search', 'g', 'hannah', 'u2']);
  expect(ids(allItems(inboxOf(inbox), inbox, 'nobody'))).toEqual(['search', 'none']);
});

test('the badges count threads', () => {
  const requests = [conversation('a'), conversation('b'), conversation('c', shout)];
  const conversations = [
    conversation('d', unread),
    conversation('e', { ...unread, ...shout }),
    conversation('f', unread),
  ];
  expect(badgeCounts(chat({ conversations, requests }))).toEqual({ messages: 4, shoutAnswers: 2 });
});
