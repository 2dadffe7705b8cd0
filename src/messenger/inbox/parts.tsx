/*
 * Small pieces that the inbox's lists and empty pages are built from: headings, empty states,
 * times, unread counts and avatars. Most take plain values and draw them in the theme's colours.
 * `TimeMark` is the one that asks the chat something, namely whether a thread is muted, and it
 * leaves the time itself to `Time`. `EmptyPage` takes its bottom space from `useListRoom`, so that
 * an empty page and a full list can end at the same height.
 */
import { type ComponentType, type ReactNode, useContext } from 'react';
import { Pressable, ScrollView, StyleSheet, Text, View } from 'react-native';
import { BalancedText } from '#/platform/balancedText';
import { useCrampedWindow } from '#/ui/frame';
import { typography } from '#/ui/theme';
import { useChat } from '../chat/useChat';
import { TileContext } from '../seams/tileSeams';
import { Avatar } from '../ui/Avatar';
import { BellOffIcon, ShieldIcon } from '../ui/icons';
import { avatarColor } from '../ui/people';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { useT } from '../ui/text';
import { avatarRadius, avatarSize, grid, radius } from '../ui/tokens';
import { useToday } from '../ui/useToday';
import { listTime } from './dates';

/** Kept free below every list: the app's bar and the add button lie over it. */
export const useListRoom = () => (useContext(TileContext).bottomBarInset ?? 0) + 88;

/** A heading in capitals with a line behind it. */
export function Band({ title, isLoud = false }: { title: string; isLoud?: boolean }) {
  const styles = useStyles();
  // The line takes whatever width the title leaves. `isLoud` changes the title's colour and
  // nothing else.
  return (
    <View style={styles.band}>
      <Text role="heading" style={[styles.bandTitle, isLoud && styles.loud]}>
        {title.toUpperCase()}
      </Text>
      <View style={styles.bandLine} />
    </View>
  );
}

/**
 * `icon` is a component and not an element, because `EmptyPage` itself picks its colour and size.
 * `children` come below the text, a place that suits an `EmptyButton`.
 */
interface EmptyProps {
  icon: ComponentType<{ color: string; size?: number }>;
  title: string;
  text: string;
  children?: ReactNode;
}

/** In the place of a list that holds nothing. */
export function EmptyPage({ icon: Icon, title, text, children }: EmptyProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  // With an inset of 34 this is 34 + 88 = 122; without one it is 88. As bottom padding it also
  // lifts the centred content, which is centred in what remains above. `flexGrow` lets short
  // content fill the page, and longer content scrolls.
  const room = useListRoom();
  const isCramped = useCrampedWindow();
  return (
    <ScrollView contentContainerStyle={[styles.empty, { paddingBottom: room }]}>
      {/* On the lowest phones the round button would cover one of these instead. */}
      {!isCramped && (
        <View style={styles.emptyMark}>
          <Icon color={theme.accent} size={26} />
        </View>
      )}
      <BalancedText role="heading" style={styles.emptyTitle}>
        {title}
      </BalancedText>
      <BalancedText style={styles.emptyText}>{text}</BalancedText>
      {children}
    </ScrollView>
  );
}

interface EmptyButtonProps {
  icon: ComponentType<{ color: string; size?: number }>;
  label: string;
  isOutlined?: boolean;
  onPress: () => void;
}

export function EmptyButton({ icon: Icon, label, isOutlined = false, onPress }: EmptyButtonProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  // Icon and label share one colour, chosen to suit what lies behind them: the accent fill, or the
  // bare page when outlined.
  const color = isOutlined ? theme.text : theme.accentInk;
  // Later styles win, so `outlined` has to follow `emptyButton` to replace its fill and border
  // colour. The border is 1 wide in both looks, which keeps the two kinds of button the same size.
  return (
    <Pressable
      role="button"
      onPress={onPress}
      style={({ pressed }) => [styles.emptyButton, isOutlined && styles.outlined, pressed && styles.pressed]}
    >
      <Icon color={color} size={18} />
      <Text style={[styles.emptyButtonLabel, { color }]}>{label}</Text>
    </Pressable>
  );
}

/** The time of something of today, the date of anything older. */
export function Time({ at }: { at: number }) {
  const styles = useStyles();
  // The text depends on the current day as well as on `at`: the same moment reads as a time today
  // and as a date tomorrow.
  const today = useToday();
  return <Text style={styles.time}>{listTime(at, today)}</Text>;
}

/** When a thread's last message came, behind a bell where the thread is muted. */
export function TimeMark({ thread, at }: { thread: string; at?: number }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  // `thread` is a user's id for a conversation and a group's id for a group; the rows pass either
  // one.
  const isMuted = useChat((chat) => chat.isThreadMuted(thread));
  // The check is for undefined and not for truth, so a time of 0 would still show. A muted thread
  // without a time shows the bell alone.
  return (
    <View style={styles.timeMark}>
      {isMuted && (
        <View role="img" aria-label={t('messages.archive.mute')}>
          <BellOffIcon color={theme.faint} size={14} />
        </View>
      )}
      {at !== undefined && <Time at={at} />}
    </View>
  );
}

export function UnreadPill({ count }: { count: number }) {
  const styles = useStyles();
  const t = useT();
  // Stands after the hooks, which have to run in the same order on each render, also when there is
  // nothing to show.
  if (count <= 0) return null;
  // Read out as one label, the word for unread and the number, in place of a bare digit. The text
  // does not scale with the system's font size because the pill's height is fixed at 20. One digit
  // fits the minimum width and gives a circle; longer numbers stretch it.
  return (
    <View role="img" aria-label={`${t('messages.messagesTab.tab_unread')}: ${count}`} style={styles.unread}>
      <Text allowFontScaling={false} style={styles.unreadCount}>
        {count}
      </Text>
    </View>
  );
}

interface ListAvatarProps {
  label: string;
  colorIndex: number;
  photo?: string;
  /** The colour of the small shield; none without one. */
  shield?: string;
}

export function ListAvatar({ label, colorIndex, photo, shield }: ListAvatarProps) {
  const styles = useStyles();
  // The outer `View` is what the shield is placed against, hanging 4 over the lower right corner.
  // Its border of 2 in the page's background colour sets it off from the avatar and leaves 18 - 4
  // = 14 inside for an icon of 10.
  return (
    <View>
      <Avatar
        label={label}
        color={avatarColor(colorIndex)}
        photo={photo}
        size={avatarSize.list}
        radius={avatarRadius.list}
      />
      {shield && (
        <View style={[styles.shield, { backgroundColor: shield }]}>
          <ShieldIcon color="#ffffff" size={10} strokeWidth={2.4} />
        </View>
      )}
    </View>
  );
}

/**
 * Figures are set in equal widths, so times and counts do not shift as their digits change.
 * `timeMark` may not shrink, so a long name beside it has to give way first.
 */
const useStyles = themedStyles((theme) => ({
  band: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: grid.screenX,
    paddingTop: 20,
    paddingBottom: 6,
  },
  bandTitle: { ...typography.tiny, fontWeight: '600', lineHeight: 16, letterSpacing: 1.4, color: theme.eyebrow },
  loud: { color: theme.accent },
  bandLine: { flex: 1, height: StyleSheet.hairlineWidth, backgroundColor: theme.border },
  empty: {
    flexGrow: 1,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 12,
    paddingHorizontal: 32,
    paddingTop: 24,
  },
  emptyMark: {
    width: 60,
    height: 60,
    borderRadius: 18,
    alignItems: 'center',
    justifyContent: 'center',
    marginBottom: 4,
    backgroundColor: theme.surface,
  },
  emptyTitle: { ...typography.h3, lineHeight: 25, textAlign: 'center', color: theme.text },
  emptyText: { ...typography.body, lineHeight: 22, textAlign: 'center', color: theme.textSecondary },
  emptyButton: {
    alignSelf: 'stretch',
    minHeight: 50,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 9,
    paddingHorizontal: 16,
    borderRadius: radius.card,
    borderWidth: 1,
    borderColor: theme.accent,
    backgroundColor: theme.accent,
  },
  outlined: { borderColor: theme.border, backgroundColor: 'transparent' },
  emptyButtonLabel: { flexShrink: 1, ...typography.bodyBold, lineHeight: 21 },
  pressed: { opacity: 0.7 },
  timeMark: { flexDirection: 'row', alignItems: 'center', gap: 5, flexShrink: 0 },
  time: { ...typography.tiny, lineHeight: 16, fontVariant: ['tabular-nums'], color: theme.faint },
  unread: {
    minWidth: 20,
    height: 20,
    paddingHorizontal: 6,
    borderRadius: 10,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.accent,
  },
  unreadCount: { ...typography.tiny, fontWeight: '700', fontVariant: ['tabular-nums'], color: theme.accentInk },
  shield: {
    position: 'absolute',
    right: -4,
    bottom: -4,
    width: 18,
    height: 18,
    borderRadius: 9,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: theme.bg,
  },
}));
