import { type ReactNode, useContext, useEffect, useRef, useState } from 'react';
import { Keyboard, type LayoutChangeEvent, Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { LongList } from '#/ui/parts/LongList';
import type { Chat } from '../chat/chat';
import { useChat } from '../chat/useChat';
import { TileContext } from '../host/tileSeams';
import { useMessengerStack } from '../root/routes';
import { Header } from '../ui/Header';
import { CheckDouble, LockIcon, QrIcon, SearchIcon, ShoutIcon } from '../ui/icons';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { type MessagesKey, useT } from '../ui/text';
import { grid } from '../ui/tokens';
import { useSecureScreen } from '../ui/useSecureScreen';
import { AskCard } from './AskCard';
import { CallsTab } from './CallsTab';
import { ChatActionSheet } from './ChatActionSheet';
import { InviteCard } from './InviteCard';
import { allItems, groupTabItems, type InboxFilter, type InboxItem, inboxOf, unreadItems } from './inboxLists';
import { PeopleList } from './PeopleList';
import { Band, EmptyButton, EmptyPage, SearchField, useListRoom } from './parts';
import { ConversationRow, GroupRow } from './rows';
import type { ActionSheetThread } from './stubs';
import { useThreadActions } from './useThreadActions';

const TABS: { key: InboxFilter; label: MessagesKey }[] = [
  { key: 'all', label: 'messages.messagesTab.tab_all' },
  { key: 'unread', label: 'messages.messagesTab.tab_unread' },
  { key: 'groups', label: 'messages.messagesTab.tab_groups' },
  { key: 'calls', label: 'messages.messagesTab.tab_calls' },
  { key: 'saved', label: 'messages.messagesTab.tab_contacts' },
];

interface Props {
  filter: InboxFilter;
  onFilter: (filter: InboxFilter) => void;
  shoutsBadge?: number;
  /** Told whether the actions of a thread are open. */
  onSheetOpen: (isOpen: boolean) => void;
}

/** The inbox: what waits for an answer first, then everything else. */
export function MessagesTab({ filter, onFilter, shoutsBadge = 0, onSheetOpen }: Props) {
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
      {shoutsBadge > 0 && <ShoutReplies count={shoutsBadge} />}
      <Tabs filter={filter} badges={{ unread: unreadTotal, groups: invites }} onFilter={onFilter} />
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

function ShoutReplies({ count }: { count: number }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { navigate } = useMessengerStack();
  return (
    <Pressable
      role="button"
      onPress={() => navigate('Shouts')}
      style={({ pressed }) => [styles.shouts, pressed && styles.pressed]}
    >
      <ShoutIcon color={theme.gold} size={20} />
      <View style={styles.shoutWords}>
        <Text style={styles.shoutTitle}>
          {count} {count === 1 ? 'reply' : 'replies'} to your shout
        </Text>
        <Text style={styles.shoutText}>See who answered</Text>
      </View>
      <Text aria-hidden style={styles.chevron}>
        ›
      </Text>
    </Pressable>
  );
}

interface TabsProps {
  filter: InboxFilter;
  badges: Partial<Record<InboxFilter, number>>;
  onFilter: (filter: InboxFilter) => void;
}

/** Spread over the width; where long words or large letters need more, they scroll. */
function Tabs({ filter, badges, onFilter }: TabsProps) {
  const styles = useStyles();
  const t = useT();
  const strip = useRef<ScrollView>(null);
  const places = useRef<Partial<Record<InboxFilter, number>>>({});
  useEffect(() => {
    strip.current?.scrollTo({ x: Math.max(0, (places.current[filter] ?? 0) - PEEK) });
  }, [filter]);
  return (
    <ScrollView
      ref={strip}
      horizontal
      role="tablist"
      showsHorizontalScrollIndicator={false}
      style={styles.strip}
      contentContainerStyle={styles.tabs}
    >
      {TABS.map(({ key, label }) => (
        <Tab
          key={key}
          label={t(label)}
          count={badges[key]}
          isActive={key === filter}
          onPress={() => onFilter(key)}
          onLayout={({ nativeEvent }) => {
            places.current[key] = nativeEvent.layout.x;
          }}
        />
      ))}
    </ScrollView>
  );
}

/** How much of the tab before the selected one stays in sight. */
const PEEK = 60;

interface TabProps {
  label: string;
  count?: number;
  isActive: boolean;
  onPress: () => void;
  onLayout: (event: LayoutChangeEvent) => void;
}

function Tab({ label, count = 0, isActive, onPress, onLayout }: TabProps) {
  const styles = useStyles();
  return (
    <Pressable role="tab" aria-selected={isActive} onPress={onPress} onLayout={onLayout} style={styles.tab}>
      <Text style={[styles.tabLabel, isActive && styles.activeLabel]}>{label}</Text>
      {count > 0 && (
        <View style={styles.tabBadge}>
          <Text allowFontScaling={false} style={styles.tabCount}>
            {count}
          </Text>
        </View>
      )}
      {isActive && <View style={styles.underline} />}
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

interface ListProps {
  read: (chat: Chat) => InboxItem[];
  onActions: (thread: ActionSheetThread) => void;
  empty: ReactNode;
  typed?: string;
  onType?: (text: string) => void;
}

function InboxList({ read, onActions, empty, typed = '', onType = () => {} }: ListProps) {
  const room = useListRoom();
  const items = useChat(read);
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

function Item({ item, typed, onType, onActions }: Required<Omit<ListProps, 'read' | 'empty'>> & { item: InboxItem }) {
  const styles = useStyles();
  const t = useT();
  const { navigate } = useMessengerStack();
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

function Request({ request }: { request: Extract<InboxItem, { kind: 'request' }>['request'] }) {
  const t = useT();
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
  shoutTitle: { fontSize: 14.5, lineHeight: 20, fontWeight: '600', color: theme.text },
  shoutText: { fontSize: 12.5, lineHeight: 18, color: theme.textSecondary },
  chevron: { fontSize: 20, lineHeight: 24, color: theme.gold },
  strip: { flexGrow: 0, borderBottomWidth: StyleSheet.hairlineWidth, borderBottomColor: theme.border },
  tabs: { flexGrow: 1, justifyContent: 'space-between', paddingHorizontal: 10 },
  tab: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 5,
    paddingHorizontal: 7,
  },
  tabLabel: { fontSize: 13.5, lineHeight: 20, fontWeight: '500', color: theme.muted },
  activeLabel: { fontWeight: '600', color: theme.text },
  tabBadge: {
    minWidth: 17,
    height: 17,
    paddingHorizontal: 4,
    borderRadius: 9,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.accent,
  },
  tabCount: { fontSize: 10, fontWeight: '700', color: theme.accentInk },
  underline: {
    position: 'absolute',
    right: 7,
    bottom: 0,
    left: 7,
    height: 2,
    borderRadius: 1,
    backgroundColor: theme.accent,
  },
  content: { flex: 1 },
  archived: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    paddingHorizontal: grid.screenX,
  },
  archivedLabel: { fontSize: 14.5, lineHeight: 20, color: theme.textSecondary },
  archivedCount: { fontSize: 13, lineHeight: 18, fontVariant: ['tabular-nums'], color: theme.muted },
  noMatch: { padding: 28, fontSize: 14, lineHeight: 20, textAlign: 'center', color: theme.textSecondary },
}));
