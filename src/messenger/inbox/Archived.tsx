import { FlatList, Text } from 'react-native';
import { BalancedText } from '#/platform/balancedText';
import { typography } from '#/ui/theme';
import type { ConversationSummary, GroupSummary } from '../chat/records';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../navigation/routes';
import { AppHeader, Lead, Screen, useBottomRoom } from '../ui/kit';
import { colorFor, initialOf } from '../ui/people';
import { previewText } from '../ui/previews';
import { themedStyles } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import { ChatActionSheet } from './ChatActionSheet';
import { ListRow, RowPreview, RowTitle } from './ListRow';
import { ListAvatar, TimeMark } from './parts';
import { useGroupPreview } from './rows';
import { type ActionSheetThread, groupActions, personActions, stubOf } from './stubs';
import { useFace } from './useFace';
import { useThreadActions } from './useThreadActions';

type Item = { key: string; group: GroupSummary } | { key: string; conversation: ConversationSummary };

export function Archived() {
  const styles = useStyles();
  const t = useT();
  const { goBack } = useMessengerStack();
  const room = useBottomRoom();
  const actions = useThreadActions();
  const items = useChat((chat): Item[] => [
    ...chat
      .groupList()
      .filter(({ id }) => chat.isArchived(id))
      .map((group) => ({ key: group.id, group })),
    ...chat
      .conversations()
      .filter(({ userId, fromShout }) => !fromShout && chat.isArchived(userId))
      .map((conversation) => ({ key: conversation.userId, conversation })),
  ]);
  return (
    <Screen isFullHeight>
      <AppHeader title={t('messages.archive.title')} onBack={goBack} />
      <Lead>{t('messages.archive.lead')}</Lead>
      <FlatList
        data={items}
        keyExtractor={({ key }) => key}
        renderItem={({ item, index }) =>
          'group' in item ? (
            <ArchivedGroup group={item.group} hasLine={index > 0} onActions={actions.open} />
          ) : (
            <ArchivedPerson conversation={item.conversation} hasLine={index > 0} onActions={actions.open} />
          )
        }
        ListEmptyComponent={<BalancedText style={styles.empty}>{t('messages.archive.lead')}</BalancedText>}
        ListFooterComponent={items.length > 0 ? <Text style={styles.hint}>{t('messages.archive.hint')}</Text> : null}
        contentContainerStyle={{ flexGrow: 1, paddingBottom: room + 24 }}
      />
      <ChatActionSheet thread={actions.thread} onClose={actions.close} onDelete={actions.remove} bottomInset={room} />
    </Screen>
  );
}

interface RowProps {
  hasLine: boolean;
  onActions: (thread: ActionSheetThread) => void;
}

function ArchivedGroup({ group, hasLine, onActions }: RowProps & { group: GroupSummary }) {
  const { navigate } = useMessengerStack();
  const { id, name, time, shownAt } = group;
  const preview = useGroupPreview(group);
  return (
    <ListRow
      avatar={<ListAvatar label={initialOf(name)} colorIndex={colorFor(id)} />}
      hasLine={hasLine}
      onPress={() => navigate('GroupThread', { groupId: id })}
      onLongPress={() => onActions(groupActions(group))}
    >
      <RowTitle name={name}>
        <TimeMark thread={id} at={time ? shownAt : undefined} />
      </RowTitle>
      <RowPreview text={preview} />
    </ListRow>
  );
}

function ArchivedPerson({ conversation, hasLine, onActions }: RowProps & { conversation: ConversationSummary }) {
  const t = useT();
  const { navigate } = useMessengerStack();
  const { userId, handle, colorIndex, preview, previewKind, shownAt } = conversation;
  const { name, label, photo } = useFace(conversation);
  return (
    <ListRow
      avatar={<ListAvatar label={label} colorIndex={colorIndex} photo={photo} />}
      hasLine={hasLine}
      onPress={() => navigate('Conversation', { conversation: stubOf(conversation) })}
      onLongPress={() => onActions(personActions(conversation, name, photo))}
    >
      <RowTitle name={name ?? handle}>
        <TimeMark thread={userId} at={shownAt} />
      </RowTitle>
      <RowPreview text={previewText(t, preview, previewKind)} />
    </ListRow>
  );
}

const useStyles = themedStyles((theme) => ({
  empty: { padding: 32, ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  hint: { padding: 18, ...typography.small, lineHeight: 19, textAlign: 'center', color: theme.textSecondary },
}));
