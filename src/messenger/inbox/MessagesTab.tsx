import { useContext, useEffect, useState } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { typography } from '#/ui/theme';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../navigation/routes';
import { TileContext } from '../seams/tileSeams';
import { Header } from '../ui/Header';
import { CheckDouble, LockIcon, QrIcon, SearchIcon, ShoutIcon } from '../ui/icons';
import { NoKeysBanner } from '../ui/NoKeysBanner';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import { grid } from '../ui/tokens';
import { useSecureScreen } from '../ui/useSecureScreen';
import { CallsTab } from './CallsTab';
import { ChatActionSheet } from './ChatActionSheet';
import { InboxList } from './InboxList';
import { InboxTabs } from './InboxTabs';
import { allItems, badgeCounts, groupTabItems, type InboxFilter, inboxOf, unreadItems } from './inboxLists';
import { PeopleList } from './PeopleList';
import { EmptyButton, EmptyPage } from './parts';
import type { ActionSheetThread } from './stubs';
import { useThreadActions } from './useThreadActions';

interface Props {
  filter: InboxFilter;
  onFilter: (filter: InboxFilter) => void;
  /** Told whether the actions of a thread are open. */
  onSheetOpen: (isOpen: boolean) => void;
}

/** The inbox: what waits for an answer first, then everything else. */
export function MessagesTab({ filter, onFilter, onSheetOpen }: Props) {
  const styles = useStyles();
  const t = useT();
  const { top } = useSafeAreaInsets();
  const { bottomBarInset = 0 } = useContext(TileContext);
  const { navigate } = useMessengerStack();
  const unreadTotal = useChat((chat) => inboxOf(chat).unreadTotal);
  const invites = useChat((chat) => chat.groupInvites().length);
  const [typed, setTyped] = useState('');
  const actions = useThreadActions();
  useSecureScreen();
  useEffect(() => onSheetOpen(actions.thread !== null), [actions.thread]);

  return (
    <View style={[styles.page, { paddingTop: top }]}>
      <Header title={t('messages.messagesTab.messages')} onGear={() => navigate('MessagesSettings')} />
      <NoKeysBanner />
      <ShoutReplies />
      <InboxTabs filter={filter} badges={{ unread: unreadTotal, groups: invites }} onFilter={onFilter} />
      <View style={styles.content}>
        <TabContent key={filter} filter={filter} typed={typed} onType={setTyped} onActions={actions.open} />
      </View>
      <ChatActionSheet
        thread={actions.thread}
        onClose={actions.close}
        onDelete={actions.remove}
        bottomInset={bottomBarInset}
      />
    </View>
  );
}

/** Leads to the conversations that began on the Shout board, which are in no other list. */
function ShoutReplies() {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { navigate } = useMessengerStack();
  const unread = useChat((chat) => badgeCounts(chat).shoutAnswers);
  const accepted = useChat((chat) => chat.conversations().filter(({ fromShout }) => fromShout).length);
  if (unread + accepted === 0) return null;
  return (
    <Pressable
      role="button"
      onPress={() => navigate('Shouts')}
      style={({ pressed }) => [styles.shouts, pressed && styles.pressed]}
    >
      <ShoutIcon color={theme.gold} size={20} />
      <View style={styles.shoutWords}>
        <Text style={styles.shoutTitle}>
          {unread > 0
            ? `${unread} ${unread === 1 ? 'reply' : 'replies'} to your shout`
            : t('messages.shoutsTab.shout_conversation_count', { count: accepted })}
        </Text>
        {unread > 0 && <Text style={styles.shoutText}>See who answered</Text>}
      </View>
      <Text aria-hidden style={styles.chevron}>
        ›
      </Text>
    </Pressable>
  );
}

interface ContentProps {
  filter: InboxFilter;
  typed: string;
  onType: (text: string) => void;
  onActions: (thread: ActionSheetThread) => void;
}

function TabContent({ filter, typed, onType, onActions }: ContentProps) {
  const t = useT();
  const { navigate } = useMessengerStack();
  if (filter === 'saved') return <PeopleList />;
  if (filter === 'calls') return <CallsTab />;
  if (filter === 'groups') {
    return (
      <InboxList
        read={(chat) => groupTabItems(inboxOf(chat))}
        onActions={onActions}
        empty={
          <EmptyPage
            icon={LockIcon}
            title="No groups yet"
            text="Small, private groups with people you already know. Turn on group invites in Settings to be added to one."
          />
        }
      />
    );
  }
  if (filter === 'unread') {
    return (
      <InboxList
        read={(chat) => unreadItems(inboxOf(chat))}
        onActions={onActions}
        empty={<EmptyPage icon={CheckDouble} title="All caught up" text="Nothing unread." />}
      />
    );
  }
  return (
    <InboxList
      read={(chat) => {
        const inbox = inboxOf(chat);
        return inbox.isEmpty && inbox.archivedCount === 0 ? [] : allItems(inbox, chat, typed);
      }}
      onActions={onActions}
      typed={typed}
      onType={onType}
      empty={
        <EmptyPage
          icon={LockIcon}
          title={t('messages.messagesTab.nothing_here_yet')}
          text={t('messages.messagesTab.give_someone_your_code_and')}
        >
          <EmptyButton
            icon={QrIcon}
            label={t('messages.messagesTab.show_my_code')}
            onPress={() => navigate('ShareCode')}
          />
          <EmptyButton
            icon={SearchIcon}
            label={t('messages.messagesTab.find_someone_by_handle')}
            isOutlined
            onPress={() => navigate('Discovery')}
          />
        </EmptyPage>
      }
    />
  );
}

const useStyles = themedStyles((theme) => ({
  page: { flex: 1, backgroundColor: theme.bg },
  pressed: { opacity: 0.7 },
  shouts: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 13,
    paddingHorizontal: grid.screenX,
    paddingVertical: 10,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderBottomColor: theme.goldBorder,
    backgroundColor: theme.goldBg,
  },
  shoutWords: { flex: 1 },
  shoutTitle: { ...typography.bodyBold, lineHeight: 22, color: theme.text },
  shoutText: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
  chevron: { ...typography.h2, fontWeight: '400', lineHeight: 30, color: theme.gold },
  content: { flex: 1 },
}));
