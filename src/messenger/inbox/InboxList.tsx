/*
 * Renders one tab of the inbox as a single long list in which headings, the search field, cards
 * and chat rows are all items. The caller supplies a function that reads the items from the chat,
 * and each item's kind picks the component that draws it. Typed search text is held by the caller:
 * it comes in as `typed`, goes out through `onType`, and the list itself does no filtering.
 * Long-term actions on a chat are passed up the same way through `onActions`.
 */
import type { ReactNode } from 'react';
import { Keyboard, Pressable, Text } from 'react-native';
import { LongList } from '#/ui/parts/LongList';
import { typography } from '#/ui/theme';
import type { Chat } from '../chat/chat';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../navigation/routes';
import { SearchField } from '../ui/SearchField';
import { themedStyles } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import { grid } from '../ui/tokens';
import { AskCard } from './AskCard';
import { InviteCard } from './InviteCard';
import type { InboxItem } from './inboxLists';
import { Band, useListRoom } from './parts';
import { ConversationRow, GroupRow } from './rows';
import type { ActionSheetThread } from './stubs';

interface Props {
  /**
   * Decides what the tab contains and in which order; the list draws the items exactly as they are
   * returned.
   */
  read: (chat: Chat) => InboxItem[];
  onActions: (thread: ActionSheetThread) => void;
  empty: ReactNode;
  /**
   * Both search props are optional because a tab whose items include no search field has no use
   * for them.
   */
  typed?: string;
  onType?: (text: string) => void;
}

/** The rows of a tab of the inbox; `empty` where there are none. */
export function InboxList({ read, onActions, empty, typed = '', onType = () => {} }: Props) {
  // Space kept free below the last row. It is read before the early return so that the hooks run
  // in the same order whether or not there are items.
  const room = useListRoom();
  const items = useChat(read);
  // Only a list with no items at all counts as empty. A search field or a "noMatch" entry is an
  // item too, so a search without results keeps its field on screen instead of switching to
  // `empty`.
  if (items.length === 0) return empty;
  return (
    <LongList
      items={items}
      initialNumToRender={10}
      keyboardShouldPersistTaps="handled"
      onScrollBeginDrag={Keyboard.dismiss}
      renderItem={(item) => <Item item={item} typed={typed} onType={onType} onActions={onActions} />}
      contentContainerStyle={{ paddingBottom: room }}
    />
  );
}

/**
 * The props are required here because InboxList has already filled in the defaults, so the search
 * field gets a string and a callback in every case.
 */
function Item({ item, typed, onType, onActions }: Required<Omit<Props, 'read' | 'empty'>> & { item: InboxItem }) {
  const styles = useStyles();
  const t = useT();
  const { navigate } = useMessengerStack();
  // Checking `kind` narrows the item's type, which is what makes fields such as `count` or
  // `invite` available in their own case. A new kind needs a case here, or nothing is drawn for
  // it.
  switch (item.kind) {
    case 'band':
      return <InboxBand title={item.title} />;
    case 'archived':
      return (
        <Pressable
          role="button"
          onPress={() => navigate('Archived')}
          style={({ pressed }) => [styles.archived, pressed && styles.pressed]}
        >
          <Text style={styles.archivedLabel}>
            {'🗄  '}
            {t('messages.messagesTab.archived')}
          </Text>
          <Text style={styles.archivedCount}>{item.count}</Text>
        </Pressable>
      );
    case 'search':
      // The field is an ordinary row, so it scrolls with the list. Its value comes from the
      // caller, which must feed each change back through `typed` for the letters to appear.
      return <SearchField placeholder="Search conversations" value={typed} onChange={onType} />;
    case 'noMatch':
      return <Text style={styles.noMatch}>No conversations match that</Text>;
    case 'request':
      return <Request request={item.request} />;
    case 'invite':
      return <InviteCard invite={item.invite} />;
    case 'conversation':
      return <ConversationRow conversation={item.conversation} hasLine={item.hasLine} onActions={onActions} />;
    case 'group':
      return <GroupRow group={item.group} hasLine={item.hasLine} onActions={onActions} />;
  }
}

/**
 * Turns the heading's short key into words. The two headings over things that await an answer,
 * "waiting" and "invites", are drawn loud; "groups" and "rest" are not.
 */
function InboxBand({ title }: { title: 'waiting' | 'invites' | 'groups' | 'rest' }) {
  const t = useT();
  const words = {
    waiting: t('messages.messagesTab.waiting_on_you'),
    invites: 'Group invites',
    groups: 'Groups',
    rest: t('messages.messagesTab.everything_else'),
  };
  return <Band title={words[title]} isLoud={title === 'waiting' || title === 'invites'} />;
}

/**
 * The type is taken from the "request" member of InboxItem, so it follows any change made there.
 */
function Request({ request }: { request: Extract<InboxItem, { kind: 'request' }>['request'] }) {
  const t = useT();
  // Looks for a shout card linked to the person asking. The chip appears if there is one and its
  // status is not "removed"; with no card or a removed one the chip is null.
  const card = useChat((chat) => chat.shoutCardFor(request.userId));
  return (
    <AskCard
      request={request}
      showsPhoto
      introduction={t('messages.messagesTab.verified_professional_first_time_here')}
      chip={card && card.status !== 'removed' ? t('messages.messagesTab.answered_your_shout') : null}
      accept={t('messages.messagesTab.accept')}
      block={t('messages.messagesTab.block')}
    />
  );
}

const useStyles = themedStyles((theme) => ({
  pressed: { opacity: 0.7 },
  archived: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: grid.screenX,
  },
  archivedLabel: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
  archivedCount: { ...typography.small, lineHeight: 18, fontVariant: ['tabular-nums'], color: theme.muted },
  noMatch: { padding: 28, ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
}));
