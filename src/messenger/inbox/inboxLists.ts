/*
 * Sorts the chat's threads into the parts of the inbox and turns those parts into flat lists of
 * items. `inboxOf` reads the chat once; `unreadItems`, `groupTabItems` and `allItems` each join
 * bands built from its result, and `allItems` goes back to the chat for the names that a query is
 * matched against. `badgeCounts` stands apart and reads the chat itself. Nothing here keeps state,
 * so a list is as fresh as the `Inbox` it was made from.
 */
import type { Chat } from '../chat/chat';
import type { ConversationSummary, GroupInviteSummary, GroupSummary } from '../chat/records';

/** The inbox's tabs: `InboxTabs` names them, `MessagesTab` fills them. */
export type InboxFilter = 'all' | 'unread' | 'groups' | 'calls' | 'saved';

/** One item of the inbox's list. `hasLine`: with a line above it. */
export type InboxItem =
  | { kind: 'band'; id: string; title: 'waiting' | 'invites' | 'groups' | 'rest' }
  | { kind: 'archived'; id: string; count: number }
  | { kind: 'search'; id: string }
  | { kind: 'noMatch'; id: string }
  | { kind: 'request'; id: string; request: ConversationSummary }
  | { kind: 'invite'; id: string; invite: GroupInviteSummary }
  | { kind: 'conversation'; id: string; conversation: ConversationSummary; hasLine: boolean }
  | { kind: 'group'; id: string; group: GroupSummary; hasLine: boolean };

type Reads = Pick<
  Chat,
  'conversations' | 'requests' | 'groupList' | 'groupInvites' | 'isArchived' | 'nameFor' | 'handleFor'
>;

/** What stands in which part of the inbox. Conversations that began on the Shout board have a page of their own. */
export function inboxOf(chat: Reads) {
  // Still holds archived conversations: `archivedCount` needs the length before and after they are
  // taken out.
  const own = chat.conversations().filter(({ fromShout }) => !fromShout);
  const requests = chat.requests().filter(({ fromShout }) => !fromShout);
  const conversations = own.filter(({ userId }) => !chat.isArchived(userId));
  const allGroups = chat.groupList();
  const groups = allGroups.filter(({ id }) => !chat.isArchived(id));
  // An unread conversation whose last message went out is not waiting. It falls to `rest`, where
  // `unreadItems` picks it up again.
  const waiting = conversations.filter(({ lastInbound, unread }) => lastInbound && unread > 0);
  const unreadGroups = groups.filter(({ unread }) => unread > 0);
  const invites = chat.groupInvites();
  // With 10 own conversations of which 8 are not archived, and 4 groups of which 3 are not,
  // `archivedCount` is 10 - 8 + 4 - 3 = 3. `unreadTotal` adds up the same threads that
  // `unreadItems` lists, so a change to one needs the other; invites are in neither.
  return {
    requests,
    conversations,
    groups,
    invites,
    waiting,
    rest: conversations.filter((each) => !waiting.includes(each)),
    unreadGroups,
    archivedCount: own.length - conversations.length + allGroups.length - groups.length,
    unreadTotal: requests.length + conversations.filter(({ unread }) => unread > 0).length + unreadGroups.length,
    isEmpty: conversations.length + requests.length + groups.length + invites.length === 0,
  };
}

type Inbox = ReturnType<typeof inboxOf>;

const conversationItems = (list: readonly ConversationSummary[], hasLines: boolean): InboxItem[] =>
  list.map((conversation, index) => ({
    kind: 'conversation',
    id: conversation.userId,
    conversation,
    hasLine: hasLines && index > 0,
  }));

const groupItems = (list: readonly GroupSummary[]): InboxItem[] =>
  list.map((group, index) => ({ kind: 'group', id: group.id, group, hasLine: index > 0 }));

/**
 * An empty part yields no heading either, so callers can join bands without checking them.
 */
const band = (title: 'waiting' | 'invites' | 'groups' | 'rest', items: InboxItem[]): InboxItem[] =>
  items.length > 0 ? [{ kind: 'band', id: `band ${title}`, title }, ...items] : [];

const waitingBand = ({ requests, waiting }: Inbox) =>
  band('waiting', [
    ...requests.map((request): InboxItem => ({ kind: 'request', id: request.userId, request })),
    ...conversationItems(waiting, false),
  ]);

const inviteBand = ({ invites }: Inbox) =>
  band(
    'invites',
    invites.map((invite) => ({ kind: 'invite', id: invite.id, invite })),
  );

/** Also who was called or written to since, from another page or device: nothing that the tab counts is missing. */
export const unreadItems = (inbox: Inbox): InboxItem[] => [
  ...waitingBand(inbox),
  ...band('groups', groupItems(inbox.unreadGroups)),
  ...band(
    'rest',
    conversationItems(
      inbox.rest.filter(({ unread }) => unread > 0),
      true,
    ),
  ),
];

export const groupTabItems = (inbox: Inbox): InboxItem[] => [
  ...inviteBand(inbox),
  ...band('groups', groupItems(inbox.groups)),
];

/** Everything, or what fits the query: groups before conversations. */
export function allItems(inbox: Inbox, chat: Reads, typed: string): InboxItem[] {
  const query = typed.trim().toLowerCase();
  // Has the same id with and without a query, so a list keyed by id keeps this item while the user
  // types.
  const search: InboxItem = { kind: 'search', id: 'search' };
  if (!query) {
    return [
      ...(inbox.archivedCount > 0
        ? [{ kind: 'archived', id: 'archived', count: inbox.archivedCount } satisfies InboxItem]
        : []),
      search,
      ...waitingBand(inbox),
      ...inviteBand(inbox),
      ...band('groups', groupItems(inbox.groups)),
      ...band('rest', conversationItems(inbox.rest, true)),
    ];
  }
  const fits = (text: string | undefined) => text?.toLowerCase().includes(query) ?? false;
  const isNamed = (user: string) => fits(chat.nameFor(user)) || fits(chat.handleFor(user));
  // Both helpers start their lines afresh, so the lines are set again over the joined list: after
  // two groups the first conversation has index 2 and gets a line. Archived threads, requests and
  // invites are not searched.
  const found = [
    ...groupItems(inbox.groups.filter(({ name, memberIds }) => fits(name) || memberIds.some(isNamed))),
    ...conversationItems(
      inbox.conversations.filter(({ userId, handle }) => fits(chat.nameFor(userId)) || fits(handle)),
      true,
    ),
  ].map((item, index) => ('hasLine' in item ? { ...item, hasLine: index > 0 } : item));
  return [search, ...(found.length > 0 ? found : [{ kind: 'noMatch', id: 'none' } satisfies InboxItem])];
}

/** What the two badges of the app count: threads, not messages. */
export function badgeCounts(chat: Pick<Chat, 'conversations' | 'requests'>) {
  // A request counts whatever its `unread` says. Five open threads, two of them from Shout, give 3
  // and 2.
  const open = [...chat.requests(), ...chat.conversations().filter(({ unread }) => unread > 0)];
  const shoutAnswers = open.filter(({ fromShout }) => fromShout).length;
  return { messages: open.length - shoutAnswers, shoutAnswers };
}
