import type { ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import type { ConversationSummary, GroupSummary } from '../chat/records';
import { useChat } from '../chat/useChat';
import { useMessengerStack } from '../root/routes';
import { CheckDouble, CheckSingle, ShoutIcon, SubjectIcon, WarnCircleIcon } from '../ui/icons';
import { avatarColor, colorFor, initialOf } from '../ui/people';
import { previewText } from '../ui/previews';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import { avatarRadius, avatarSize, grid } from '../ui/tokens';
import { ListAvatar, TimeMark, UnreadPill } from './parts';
import { type ActionSheetThread, groupActions, groupSize, personActions, stubOf } from './stubs';

export const LONG_PRESS_MS = 350;

interface FrameProps {
  avatar: ReactNode;
  hasLine: boolean;
  unread: number;
  onPress: () => void;
  onLongPress: () => void;
  children: ReactNode;
}

function RowFrame({ avatar, hasLine, unread, onPress, onLongPress, children }: FrameProps) {
  const styles = useStyles();
  return (
    <Pressable
      role="button"
      delayLongPress={LONG_PRESS_MS}
      onPress={onPress}
      onLongPress={onLongPress}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      {hasLine && <View style={styles.line} />}
      {avatar}
      <View style={styles.words}>{children}</View>
      <UnreadPill count={unread} />
    </Pressable>
  );
}

interface ConversationRowProps {
  conversation: ConversationSummary;
  hasLine: boolean;
  onActions: (thread: ActionSheetThread) => void;
}

export function ConversationRow({ conversation, hasLine, onActions }: ConversationRowProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  const { navigate } = useMessengerStack();
  const { userId, handle, initial, colorIndex, preview, previewKind, time, unread, lastOut } = conversation;
  const name = useChat((chat) => chat.nameFor(userId));
  const photo = useChat((chat) => chat.photoFor(userId));
  return (
    <RowFrame
      avatar={
        <ListAvatar label={name ? initialOf(name) : initial} colorIndex={colorIndex} photo={photo} shield={theme.ok} />
      }
      hasLine={hasLine}
      unread={unread}
      onPress={() => navigate('Conversation', { conversation: stubOf(conversation) })}
      onLongPress={() => onActions(personActions(conversation, name, photo))}
    >
      <View style={styles.first}>
        <Text numberOfLines={1} style={[styles.name, !name && styles.handleName]}>
          {name ?? handle}
          {name && <Text style={styles.smallHandle}> {handle}</Text>}
        </Text>
        <TimeMark thread={userId} time={time} />
      </View>
      <About peer={userId} />
      <View style={styles.last}>
        {lastOut && <SentMark status={conversation.lastStatus} />}
        <Text numberOfLines={1} style={[styles.preview, unread > 0 && styles.newPreview]}>
          {previewText(t, preview, previewKind)}
        </Text>
      </View>
    </RowFrame>
  );
}

/** What a conversation is about: the Shout post that it answers, else its subject. */
function About({ peer }: { peer: string }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const card = useChat((chat) => chat.shoutCardFor(peer));
  const subject = useChat((chat) => chat.subjectFor(peer)?.subject);
  if (card && card.status !== 'removed') {
    return (
      <View style={styles.about}>
        <ShoutIcon color={theme.gold} size={12} />
        <Text numberOfLines={1} style={[styles.aboutText, { color: theme.gold }]}>
          {card.headline}
        </Text>
      </View>
    );
  }
  if (subject) {
    return (
      <View style={styles.about}>
        <SubjectIcon color={theme.muted} />
        <Text numberOfLines={1} style={styles.aboutText}>
          {subject}
        </Text>
      </View>
    );
  }
  return <Text style={[styles.aboutText, { color: theme.ok }]}>Verified</Text>;
}

function SentMark({ status }: { status: ConversationSummary['lastStatus'] }) {
  const { theme } = useTheme();
  if (status === 'failed') return <WarnCircleIcon color={theme.failedBubble} />;
  if (status === 'read') return <CheckDouble color={theme.readTick} size={11} />;
  if (status === 'delivered') return <CheckDouble color={theme.faint} size={11} />;
  return <CheckSingle color={theme.faint} size={11} />;
}

interface GroupRowProps {
  group: GroupSummary;
  hasLine: boolean;
  onActions: (thread: ActionSheetThread) => void;
}

export function GroupRow({ group, hasLine, onActions }: GroupRowProps) {
  const styles = useStyles();
  const { navigate } = useMessengerStack();
  const { id, name, memberIds, preview, time, unread } = group;
  return (
    <RowFrame
      avatar={<GroupAvatar members={memberIds} />}
      hasLine={hasLine}
      unread={unread}
      onPress={() => navigate('GroupThread', { groupId: id })}
      onLongPress={() => onActions(groupActions(group))}
    >
      <View style={styles.first}>
        <Text numberOfLines={1} style={styles.name}>
          {name}
        </Text>
        <TimeMark thread={id} time={time} />
      </View>
      <Text numberOfLines={1} style={styles.aboutText}>
        {groupSize(group)}
      </Text>
      <Text numberOfLines={1} style={[styles.preview, unread > 0 && styles.newPreview]}>
        {preview}
      </Text>
    </RowFrame>
  );
}

interface GroupAvatarProps {
  members: readonly string[];
  size?: number;
  radius?: number;
}

/** The first four of the others, a quarter of the square each. */
export function GroupAvatar({ members, size = avatarSize.list, radius = avatarRadius.list }: GroupAvatarProps) {
  const styles = useStyles();
  return (
    <View aria-hidden style={[styles.cluster, { width: size, height: size, borderRadius: radius }]}>
      {members.slice(0, 4).map((member) => (
        <ClusterCell key={member} member={member} />
      ))}
    </View>
  );
}

function ClusterCell({ member }: { member: string }) {
  const styles = useStyles();
  const colorIndex = useChat((chat) => chat.personFor(member)?.colorIndex) ?? colorFor(member);
  const name = useChat((chat) => chat.nameFor(member) ?? chat.handleFor(member));
  return (
    <View style={[styles.cell, { backgroundColor: avatarColor(colorIndex) }]}>
      <Text allowFontScaling={false} style={styles.cellLabel}>
        {initialOf(name)}
      </Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  row: {
    minHeight: 72,
    flexDirection: 'row',
    alignItems: 'center',
    gap: grid.gutter,
    paddingHorizontal: grid.screenX,
    paddingVertical: grid.rowY,
  },
  pressed: { backgroundColor: theme.surface2 },
  line: {
    position: 'absolute',
    top: 0,
    right: 0,
    left: grid.screenX + grid.hairlineInset,
    height: StyleSheet.hairlineWidth,
    backgroundColor: theme.border,
  },
  words: { flex: 1, gap: 2 },
  first: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { flex: 1, fontSize: 15.5, lineHeight: 21, fontWeight: '600', color: theme.text },
  handleName: { color: theme.textSecondary },
  smallHandle: { fontSize: 11.5, fontWeight: '400', color: theme.faint },
  about: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  aboutText: { flexShrink: 1, fontSize: 12.5, lineHeight: 18, color: theme.textSecondary },
  last: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  preview: { flex: 1, fontSize: 13.5, lineHeight: 19, color: theme.muted },
  newPreview: { fontWeight: '500', color: theme.text },
  cluster: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    backgroundColor: theme.surface,
    overflow: 'hidden',
  },
  cell: { width: '50%', height: '50%', alignItems: 'center', justifyContent: 'center' },
  cellLabel: { fontSize: 10, fontWeight: '700', color: '#ffffff' },
}));
