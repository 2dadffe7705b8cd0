import { useContext } from 'react';
import { FlatList, Pressable, StyleSheet, Text, View } from 'react-native';
import type { ConversationSummary, GroupSummary } from '../chat/records';
import { useChat } from '../chat/useChat';
import { TileContext } from '../host/tileSeams';
import { useMessengerStack } from '../root/routes';
import { AppHeader, Lead, Screen } from '../ui/kit';
import { colorFor, initialOf } from '../ui/people';
import { previewText } from '../ui/previews';
import { themedStyles } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import { grid } from '../ui/tokens';
import { ChatActionSheet } from './ChatActionSheet';
import { ListAvatar, TimeMark } from './parts';
import { LONG_PRESS_MS } from './rows';
import { type ActionSheetThread, groupActions, personActions, stubOf } from './stubs';
import { useThreadActions } from './useThreadActions';

type Item = { key: string; group: GroupSummary } | { key: string; conversation: ConversationSummary };

export function Archived() {
  const styles = useStyles();
  const t = useT();
  const { goBack } = useMessengerStack();
  const { bottomBarInset = 0 } = useContext(TileContext);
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
    <Screen>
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
        ListEmptyComponent={<Text style={styles.empty}>{t('messages.archive.lead')}</Text>}
        ListFooterComponent={items.length > 0 ? <Text style={styles.hint}>{t('messages.archive.hint')}</Text> : null}
        contentContainerStyle={{ flexGrow: 1, paddingBottom: bottomBarInset + 24 }}
      />
      <ChatActionSheet
        thread={actions.thread}
        onClose={actions.close}
        onDelete={actions.remove}
        bottomInset={bottomBarInset}
      />
    </Screen>
  );
}

interface RowProps {
  hasLine: boolean;
  onActions: (thread: ActionSheetThread) => void;
}

function ArchivedGroup({ group, hasLine, onActions }: RowProps & { group: GroupSummary }) {
  const { navigate } = useMessengerStack();
  const { id, name, preview, time } = group;
  return (
    <Row
      thread={id}
      title={name}
      preview={preview}
      time={time}
      label={initialOf(name)}
      colorIndex={colorFor(id)}
      hasLine={hasLine}
      onPress={() => navigate('GroupThread', { groupId: id })}
      onLongPress={() => onActions(groupActions(group))}
    />
  );
}

function ArchivedPerson({ conversation, hasLine, onActions }: RowProps & { conversation: ConversationSummary }) {
  const t = useT();
  const { navigate } = useMessengerStack();
  const { userId, handle, initial, colorIndex, preview, previewKind, time } = conversation;
  const name = useChat((chat) => chat.nameFor(userId));
  const photo = useChat((chat) => chat.photoFor(userId));
  return (
    <Row
      thread={userId}
      title={name ?? handle}
      preview={previewText(t, preview, previewKind)}
      time={time}
      label={name ? initialOf(name) : initial}
      colorIndex={colorIndex}
      photo={photo}
      hasLine={hasLine}
      onPress={() => navigate('Conversation', { conversation: stubOf(conversation) })}
      onLongPress={() => onActions(personActions(conversation, name, photo))}
    />
  );
}

interface ArchivedRowProps {
  thread: string;
  title: string;
  preview: string;
  time: string;
  label: string;
  colorIndex: number;
  photo?: string;
  hasLine: boolean;
  onPress: () => void;
  onLongPress: () => void;
}

function Row({ thread, title, preview, time, hasLine, onPress, onLongPress, ...avatar }: ArchivedRowProps) {
  const styles = useStyles();
  return (
    <Pressable
      role="button"
      delayLongPress={LONG_PRESS_MS}
      onPress={onPress}
      onLongPress={onLongPress}
      style={({ pressed }) => [styles.row, hasLine && styles.line, pressed && styles.pressed]}
    >
      <ListAvatar {...avatar} />
      <View style={styles.words}>
        <View style={styles.first}>
          <Text numberOfLines={1} style={styles.name}>
            {title}
          </Text>
          <TimeMark thread={thread} time={time} />
        </View>
        <Text numberOfLines={1} style={styles.preview}>
          {preview}
        </Text>
      </View>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  row: {
    minHeight: 68,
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
  preview: { fontSize: 13.5, lineHeight: 19, color: theme.muted },
  empty: { padding: 32, fontSize: 14, lineHeight: 21, textAlign: 'center', color: theme.textSecondary },
  hint: { padding: 18, fontSize: 12.5, lineHeight: 18, textAlign: 'center', color: theme.textSecondary },
}));
