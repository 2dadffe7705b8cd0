import { FlatList, Pressable, StyleSheet, Text, View } from 'react-native';
import { showSecureAlert } from '#/ui/modal';
import type { ConversationSummary, ShoutCardEntry } from '../chat/records';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../root/routes';
import { Avatar } from '../ui/Avatar';
import { ShoutIcon } from '../ui/icons';
import { AppHeader, Screen } from '../ui/kit';
import { avatarColor, initialOf } from '../ui/people';
import { previewText } from '../ui/previews';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import { avatarRadius, avatarSize, grid } from '../ui/tokens';
import { AskCard } from './AskCard';
import { Band, EmptyPage, UnreadPill, useListRoom } from './parts';
import { LONG_PRESS_MS } from './rows';
import { stubOf } from './stubs';

const labelOf = (card: ShoutCardEntry | null): string =>
  card && card.status !== 'removed' && card.typeLabel ? `From Shout · ${card.typeLabel}` : 'From Shout';

type Item =
  | { kind: 'band'; key: 'new' | 'accepted' }
  | { kind: 'answer' | 'accepted'; key: string; summary: ConversationSummary; hasLine: boolean };

/** Conversations that began as answers to the user's shouts. They stay out of the inbox until they are moved there. */
export function ShoutsTab() {
  const styles = useStyles();
  const t = useT();
  const { goBack } = useMessengerStack();
  const room = useListRoom();
  const answers = useChat((chat) => chat.requests().filter(({ fromShout }) => fromShout));
  const accepted = useChat((chat) => chat.conversations().filter(({ fromShout }) => fromShout));
  const rows = (kind: 'answer' | 'accepted', list: readonly ConversationSummary[]): Item[] =>
    list.map((summary, index) => ({ kind, key: summary.userId, summary, hasLine: index > 0 }));
  const items: Item[] = [
    ...(answers.length > 0 ? [{ kind: 'band', key: 'new' } as const, ...rows('answer', answers)] : []),
    ...(accepted.length > 0 ? [{ kind: 'band', key: 'accepted' } as const, ...rows('accepted', accepted)] : []),
  ];
  return (
    <Screen>
      <AppHeader title={t('messages.shoutsTab.shouts')} onBack={goBack} />
      {items.length === 0 ? (
        <EmptyPage
          icon={ShoutIcon}
          title={t('messages.shoutsTab.no_shout_answers_yet')}
          text={t('messages.shoutsTab.when_someone_answers_a_shout')}
        />
      ) : (
        <FlatList
          data={items}
          keyExtractor={({ kind, key }) => `${kind} ${key}`}
          ListHeaderComponent={
            answers.length > 0 ? (
              <Text style={styles.lead}>
                <Text style={styles.count}>{answers.length}</Text>{' '}
                {t('messages.shoutsTab.new_answers_suffix', { count: answers.length })}
              </Text>
            ) : (
              <Text style={styles.lead}>
                {t('messages.shoutsTab.shout_conversation_count', { count: accepted.length })}
              </Text>
            )
          }
          renderItem={({ item }) => {
            if (item.kind === 'band') {
              const isNew = item.key === 'new';
              return (
                <Band
                  title={t(isNew ? 'messages.shoutsTab.new_answers_2' : 'messages.shoutsTab.accepted')}
                  isLoud={isNew}
                />
              );
            }
            if (item.kind === 'answer') return <Answer request={item.summary} />;
            return <AcceptedRow conversation={item.summary} hasLine={item.hasLine} />;
          }}
          contentContainerStyle={{ paddingBottom: room }}
        />
      )}
    </Screen>
  );
}

function Answer({ request }: { request: ConversationSummary }) {
  const t = useT();
  const card = useChat((chat) => chat.shoutCardFor(request.userId));
  return (
    <AskCard
      request={request}
      avatarSize={avatarSize.shout}
      introduction={t('messages.shoutsTab.verified_professional_first_time_here')}
      chip={labelOf(card).toUpperCase()}
      accept={t('messages.shoutsTab.accept')}
      block={t('messages.shoutsTab.block')}
    />
  );
}

function AcceptedRow({ conversation, hasLine }: { conversation: ConversationSummary; hasLine: boolean }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { navigate } = useMessengerStack();
  const { promoteShoutToMessages, deleteConversation } = useChat();
  const { userId, handle, initial, colorIndex, preview, previewKind, time, unread } = conversation;
  const name = useChat((chat) => chat.nameFor(userId));
  const card = useChat((chat) => chat.shoutCardFor(userId));
  const ask = () =>
    showSecureAlert(handle, undefined, [
      { text: 'Move to Messages', onPress: () => promoteShoutToMessages(userId) },
      { text: 'Delete', style: 'destructive', onPress: () => void deleteConversation(userId) },
      { text: 'Cancel', style: 'cancel' },
    ]);
  return (
    <Pressable
      role="button"
      delayLongPress={LONG_PRESS_MS}
      onPress={() => navigate('Conversation', { conversation: stubOf(conversation) })}
      onLongPress={ask}
      style={({ pressed }) => [styles.row, hasLine && styles.line, pressed && styles.pressed]}
    >
      <Avatar
        label={name ? initialOf(name) : initial}
        color={avatarColor(colorIndex)}
        size={avatarSize.shout}
        radius={avatarRadius.shout}
      />
      <View style={styles.words}>
        <View style={styles.first}>
          <Text numberOfLines={1} style={styles.name}>
            {name ?? handle}
            {name && <Text style={styles.handle}> {handle}</Text>}
          </Text>
          <Text style={styles.time}>{time}</Text>
        </View>
        <View style={styles.about}>
          <ShoutIcon color={theme.gold} size={11} />
          <Text numberOfLines={1} style={styles.aboutText}>
            {labelOf(card)}
          </Text>
        </View>
        <Text numberOfLines={1} style={[styles.preview, unread > 0 && styles.newPreview]}>
          {previewText(t, preview, previewKind)}
        </Text>
      </View>
      <UnreadPill count={unread} />
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  lead: { paddingHorizontal: grid.screenX, paddingTop: 16, fontSize: 14, lineHeight: 21, color: theme.textSecondary },
  count: { fontWeight: '700', color: theme.accent },
  row: {
    minHeight: 72,
    flexDirection: 'row',
    alignItems: 'center',
    gap: grid.gutter,
    marginHorizontal: grid.screenX,
    paddingVertical: grid.rowY,
  },
  line: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: theme.border },
  pressed: { opacity: 0.6 },
  words: { flex: 1, gap: 2 },
  first: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { flex: 1, fontSize: 15.5, lineHeight: 21, fontWeight: '600', color: theme.text },
  handle: { fontSize: 11.5, fontWeight: '400', color: theme.faint },
  time: { fontSize: 11.5, lineHeight: 17, fontVariant: ['tabular-nums'], color: theme.faint },
  about: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  aboutText: { flexShrink: 1, fontSize: 12.5, lineHeight: 18, color: theme.gold },
  preview: { fontSize: 13.5, lineHeight: 19, color: theme.muted },
  newPreview: { fontWeight: '500', color: theme.text },
}));
