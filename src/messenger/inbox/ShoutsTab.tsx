import { FlatList, Text } from 'react-native';
import { showSecureAlert } from '#/ui/modal';
import { typography } from '#/ui/theme';
import type { ConversationSummary, ShoutCardEntry } from '../chat/records';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../navigation/routes';
import { Avatar } from '../ui/Avatar';
import { ShoutIcon } from '../ui/icons';
import { AppHeader, Screen, useBottomRoom } from '../ui/kit';
import { avatarColor } from '../ui/people';
import { previewText } from '../ui/previews';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import { avatarRadius, avatarSize, grid } from '../ui/tokens';
import { useRemoval } from '../ui/useRemoval';
import { AskCard } from './AskCard';
import { ListRow, RowAbout, RowPreview, RowTitle } from './ListRow';
import { Band, EmptyPage, Time } from './parts';
import { stubOf } from './stubs';
import { useFace } from './useFace';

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
  const room = useBottomRoom();
  const answers = useChat((chat) => chat.requests().filter(({ fromShout }) => fromShout));
  const accepted = useChat((chat) => chat.conversations().filter(({ fromShout }) => fromShout));
  const rows = (kind: 'answer' | 'accepted', list: readonly ConversationSummary[]): Item[] =>
    list.map((summary, index) => ({ kind, key: summary.userId, summary, hasLine: index > 0 }));
  const items: Item[] = [
    ...(answers.length > 0 ? [{ kind: 'band', key: 'new' } as const, ...rows('answer', answers)] : []),
    ...(accepted.length > 0 ? [{ kind: 'band', key: 'accepted' } as const, ...rows('accepted', accepted)] : []),
  ];
  return (
    <Screen isFullHeight>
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
          contentContainerStyle={{ paddingBottom: room + 28 }}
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
  const { theme } = useTheme();
  const t = useT();
  const { navigate } = useMessengerStack();
  const { promoteShoutToMessages } = useChat();
  const { deleteConversation } = useRemoval();
  const { userId, handle, colorIndex, preview, previewKind, shownAt, unread } = conversation;
  const { name, label } = useFace(conversation);
  const card = useChat((chat) => chat.shoutCardFor(userId));
  const ask = () =>
    showSecureAlert(handle, undefined, [
      { text: 'Move to Messages', onPress: () => promoteShoutToMessages(userId) },
      { text: 'Delete', style: 'destructive', onPress: () => deleteConversation(userId) },
      { text: 'Cancel', style: 'cancel' },
    ]);
  return (
    <ListRow
      avatar={
        <Avatar label={label} color={avatarColor(colorIndex)} size={avatarSize.shout} radius={avatarRadius.shout} />
      }
      hasLine={hasLine}
      onPress={() => navigate('Conversation', { conversation: stubOf(conversation) })}
      onLongPress={ask}
    >
      <RowTitle name={name} handle={handle}>
        <Time at={shownAt} />
      </RowTitle>
      <RowAbout icon={ShoutIcon} color={theme.gold} text={labelOf(card)} />
      <RowPreview unread={unread} text={previewText(t, preview, previewKind)} />
    </ListRow>
  );
}

const useStyles = themedStyles((theme) => ({
  lead: {
    paddingHorizontal: grid.screenX,
    paddingTop: 16,
    ...typography.body,
    lineHeight: 22,
    color: theme.textSecondary,
  },
  count: { fontWeight: '700', color: theme.accent },
}));
