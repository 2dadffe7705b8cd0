import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { typography } from '#/ui/theme';
import type { ChatMessage, ConversationSummary, GroupSummary } from '../chat/records';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../navigation/routes';
import { Avatar } from '../ui/Avatar';
import { BottomSheet } from '../ui/BottomSheet';
import { GroupAvatar } from '../ui/GroupAvatar';
import { QrIcon } from '../ui/icons';
import { useBottomRoom } from '../ui/kit';
import { avatarColor, initialOf } from '../ui/people';
import { SearchField } from '../ui/SearchField';
import { themedStyles, useTheme } from '../ui/ThemeProvider';

const MOST = 12;
const TILE = { size: 52, radius: 16 };

interface Props {
  message: ChatMessage;
  /** The search text. It is kept after a message was forwarded, and cleared when the sheet is closed. */
  search: string;
  onSearch: (text: string) => void;
  onClose: () => void;
}

/** Sends a copy of a message to another person or group of the messenger. */
export function ForwardSheet({ message, search, onSearch, onClose }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { navigate } = useMessengerStack();
  const { send, sendMedia, sendGroup, readMedia } = useChat();
  const bottom = useBottomRoom();
  const query = search.trim().toLowerCase();
  const { media, text } = message;
  const people = useChat((chat) =>
    chat
      .conversations()
      .filter(
        ({ userId, handle, fromShout }) => !fromShout && (chat.nameFor(userId) ?? handle).toLowerCase().includes(query),
      )
      .slice(0, MOST),
  );
  const groups = useChat((chat) =>
    media
      ? []
      : chat
          .groupList()
          .filter(({ name }) => name.toLowerCase().includes(query))
          .slice(0, MOST),
  );

  const leave = () => {
    onSearch('');
    onClose();
  };
  const sendTo = async (peer: string) => {
    onClose();
    if (!media) return text && send(peer, text, false, true);
    const content = await readMedia(media).catch(() => null);
    if (content) sendMedia(peer, content, false, true);
  };
  const sendToGroup = (group: string) => {
    onClose();
    if (text) sendGroup(group, text, true);
  };

  return (
    <BottomSheet title="Send to" onClose={leave} bottomInset={bottom}>
      <View style={styles.head}>
        <Text role="heading" style={styles.title}>
          Send to
        </Text>
        <Pressable role="button" aria-label="Close" onPress={leave} style={styles.close}>
          <Text aria-hidden style={styles.closeLabel}>
            ×
          </Text>
        </Pressable>
      </View>
      <View style={styles.search}>
        <SearchField placeholder="Search people and groups" value={search} onChange={onSearch} />
      </View>
      <Text style={styles.section}>Recent</Text>
      {people.length + groups.length === 0 ? (
        <Text style={styles.none}>No matches</Text>
      ) : (
        <ScrollView horizontal showsHorizontalScrollIndicator={false} contentContainerStyle={styles.strip}>
          {people.map((person) => (
            <PersonTile key={person.userId} person={person} onPress={() => void sendTo(person.userId)} />
          ))}
          {groups.map((group) => (
            <GroupTile key={group.id} group={group} onPress={() => sendToGroup(group.id)} />
          ))}
        </ScrollView>
      )}
      <Text style={styles.section}>Also</Text>
      <View style={styles.entry}>
        <Text aria-hidden style={styles.arrow}>
          ↪
        </Text>
        <Text style={styles.entryText}>Forward with “Forwarded” label</Text>
      </View>
      <Pressable
        role="button"
        onPress={() => {
          leave();
          navigate('ShareCode');
        }}
        style={({ pressed }) => [styles.entry, styles.line, pressed && styles.pressed]}
      >
        <QrIcon color={theme.accent} size={19} />
        <Text style={styles.entryText}>Share my code</Text>
      </Pressable>
      <Text style={styles.foot}>
        Sharing outside Messages is off. A message here can only go to another person here.
      </Text>
    </BottomSheet>
  );
}

function PersonTile({ person, onPress }: { person: ConversationSummary; onPress: () => void }) {
  const styles = useStyles();
  const { userId, handle, colorIndex } = person;
  const name = useChat((chat) => chat.nameFor(userId)) ?? handle;
  const photo = useChat((chat) => chat.photoFor(userId));
  return (
    <Pressable role="button" onPress={onPress} style={({ pressed }) => [styles.tile, pressed && styles.pressed]}>
      <Avatar label={initialOf(name)} color={avatarColor(colorIndex)} photo={photo} {...TILE} />
      <Text numberOfLines={1} style={styles.tileName}>
        {name}
      </Text>
    </Pressable>
  );
}

function GroupTile({ group, onPress }: { group: GroupSummary; onPress: () => void }) {
  const styles = useStyles();
  return (
    <Pressable role="button" onPress={onPress} style={({ pressed }) => [styles.tile, pressed && styles.pressed]}>
      <GroupAvatar members={group.memberIds} {...TILE} />
      <Text numberOfLines={1} style={styles.tileName}>
        {group.name}
      </Text>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  head: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between' },
  title: { ...typography.h3, lineHeight: 26, color: theme.text },
  close: { width: 48, height: 44, alignItems: 'center', justifyContent: 'center', marginRight: -12 },
  closeLabel: { ...typography.h1, fontWeight: '400', lineHeight: 36, color: theme.textSecondary },
  search: { marginHorizontal: -18, marginTop: -8 },
  section: { ...typography.caption, fontWeight: '600', lineHeight: 18, marginTop: 14, color: theme.eyebrow },
  none: { paddingVertical: 18, ...typography.body, lineHeight: 22, color: theme.textSecondary },
  strip: { gap: 12, paddingVertical: 10 },
  tile: { width: 68, alignItems: 'center', gap: 6 },
  tileName: { maxWidth: '100%', ...typography.caption, lineHeight: 17, color: theme.text },
  entry: { minHeight: 50, flexDirection: 'row', alignItems: 'center', gap: 14 },
  line: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: theme.border },
  pressed: { opacity: 0.6 },
  arrow: { width: 19, ...typography.h3, fontWeight: '400', lineHeight: 26, textAlign: 'center', color: theme.muted },
  entryText: { flex: 1, ...typography.body, lineHeight: 21, color: theme.text },
  foot: { ...typography.caption, lineHeight: 18, marginTop: 8, color: theme.textSecondary },
}));
