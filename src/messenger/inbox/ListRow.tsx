import type { ComponentType, ReactNode } from 'react';
import { Pressable, StyleSheet, Text, View } from 'react-native';
import { longPress } from '#/ui/reader';
import { typography } from '#/ui/theme';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { grid } from '../ui/tokens';
import { UnreadPill } from './parts';

// The rows of every list of people, chats and calls: an avatar, and beside it a title with one or two lines below.

interface RowProps {
  avatar: ReactNode;
  /** A line above the row, from the end of the avatar on. */
  hasLine: boolean;
  /** Stands at the end of the row. */
  end?: ReactNode;
  /** A button of its own at the end of the row. */
  button?: ReactNode;
  onPress: () => void;
  onLongPress?: () => void;
  children: ReactNode;
}

export function ListRow({ avatar, hasLine, end, button, onPress, onLongPress, children }: RowProps) {
  const styles = useStyles();
  return (
    <View>
      <Pressable
        role="button"
        delayLongPress={350}
        onPress={onPress}
        {...longPress(onLongPress)}
        style={({ pressed }) => [styles.row, pressed && styles.pressed]}
      >
        {avatar}
        <View style={[styles.body, hasLine && styles.line, !!button && styles.besideButton]}>
          <View style={styles.words}>{children}</View>
          {end}
        </View>
      </Pressable>
      {button && (
        <View pointerEvents="box-none" style={styles.button}>
          {button}
        </View>
      )}
    </View>
  );
}

interface TitleProps {
  /** The user's own name for a person, or the name of a group. */
  name?: string;
  /** Stands in for a missing name; behind a name it is small. */
  handle?: string;
  color?: string;
  /** Stands at the end of the line. */
  children?: ReactNode;
}

export function RowTitle({ name, handle, color, children }: TitleProps) {
  const styles = useStyles();
  return (
    <View style={styles.title}>
      <Text numberOfLines={1} style={[styles.name, !name && styles.handleName, !!color && { color }]}>
        {name ?? handle}
        {name && handle && <Text style={styles.smallHandle}> {handle}</Text>}
      </Text>
      {children}
    </View>
  );
}

interface AboutProps {
  icon?: ComponentType<{ color: string; size?: number }>;
  color?: string;
  text: string;
}

/** What a chat is about, or who is in it. */
export function RowAbout({ icon: Icon, color, text }: AboutProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const ink = color ?? theme.textSecondary;
  return (
    <View style={styles.about}>
      {Icon && <Icon color={ink} size={12} />}
      <Text numberOfLines={1} style={[styles.aboutText, { color: ink }]}>
        {text}
      </Text>
    </View>
  );
}

interface PreviewProps {
  /** Stands before the text. */
  mark?: ReactNode;
  unread?: number;
  text: string;
}

/** The last message, and how many have not been read. */
export function RowPreview({ mark, unread = 0, text }: PreviewProps) {
  const styles = useStyles();
  return (
    <View style={styles.last}>
      {mark}
      <Text numberOfLines={1} style={[styles.preview, unread > 0 && styles.newPreview]}>
        {text}
      </Text>
      <UnreadPill count={unread} />
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  row: { flexDirection: 'row', alignItems: 'center', gap: grid.gutter, paddingLeft: grid.screenX },
  pressed: { backgroundColor: theme.surface2 },
  body: {
    flex: 1,
    minHeight: 70,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingRight: grid.screenX,
    paddingVertical: grid.rowY,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: 'transparent',
  },
  line: { borderTopColor: theme.border },
  besideButton: { paddingRight: grid.screenX + 44 + 10 },
  button: { position: 'absolute', top: 0, right: grid.screenX, bottom: 0, justifyContent: 'center' },
  words: { flex: 1, gap: 2 },
  title: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  name: { flex: 1, ...typography.bodyBold, lineHeight: 22, color: theme.text },
  handleName: { color: theme.textSecondary },
  smallHandle: { ...typography.tiny, color: theme.faint },
  about: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  aboutText: { flexShrink: 1, ...typography.small, lineHeight: 19 },
  last: { flexDirection: 'row', alignItems: 'center', gap: 5 },
  preview: { flex: 1, ...typography.small, lineHeight: 19, color: theme.muted },
  newPreview: { fontWeight: '500', color: theme.text },
}));
