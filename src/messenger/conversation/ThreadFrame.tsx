import { Children, type ReactElement, type ReactNode, useEffect, useRef, useState } from 'react';
import { Keyboard, Pressable, ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useTimeZone } from '#/platform/timeZone';
import { OverPage } from '#/ui/modal';
import { AboveKeyboard } from '#/ui/parts/AboveKeyboard';
import { ThreadList } from '#/ui/parts/ThreadList';
import { useMessengerStack } from '../navigation/routes';
import { Header } from '../ui/Header';
import { ChevronIcon } from '../ui/icons';
import { themedStyles, useTheme } from '../ui/ThemeProvider';
import { grid } from '../ui/tokens';

interface Props<Row> {
  title: string;
  onTitlePress: () => void;
  /** Between the header and the messages. */
  pinned?: ReactNode;
  rows: readonly Row[];
  renderRow: (row: Row) => ReactElement;
  /** Above the first message; it scrolls with them. */
  beginning?: ReactElement | null;
  /** In place of the messages while there are none. */
  empty: ReactNode;
  /** The newest own message: sending one leads to the end of the thread. */
  lastOwn?: string;
  footer: ReactNode;
  spacer: number;
  /**
   * Viewers and sheets, which the keyboard makes room for. They are part of the page: layers of their own would lie above
   * the lock, and above an alarm.
   */
  children?: ReactNode;
}

/** Scrolled up further than this, in points, the thread offers a way back to its end. */
const AWAY = 240;

/** The frame of one-to-one and group threads: the newest message stands at the end, in sight. */
export function ThreadFrame<Row extends { id: string }>({ rows, renderRow, lastOwn, ...props }: Props<Row>) {
  const styles = useStyles();
  const { top } = useSafeAreaInsets();
  const { goBack } = useMessengerStack();
  const timeZone = useTimeZone();
  const list = useRef<{ goToEnd(): void }>(null);
  const newest = rows.at(-1)?.id;
  /** The newest message of the moment at which the user scrolled away from the end; null while the end is in sight. */
  const [left, setLeft] = useState<string | null>(null);
  const isGone = left !== null && !rows.some(({ id }) => id === left);
  const hasNews = left !== null && left !== newest && !isGone;

  // When that message disappears, only what comes from now on is new.
  useEffect(() => {
    if (isGone) setLeft(newest ?? null);
  }, [isGone]);

  const isEmpty = rows.length === 0;
  useEffect(() => {
    if (isEmpty) setLeft(null);
  }, [isEmpty]);

  const isCovered = Children.toArray(props.children).length > 0;
  useEffect(() => {
    if (isCovered) Keyboard.dismiss();
  }, [isCovered]);

  return (
    <View style={[styles.page, { paddingTop: top }]}>
      <Header title={props.title} onTitlePress={props.onTitlePress} onBack={goBack} />
      {props.pinned}
      <AboveKeyboard>
        {isEmpty ? (
          <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.emptyList}>
            {props.beginning}
            <View style={styles.middle}>{props.empty}</View>
          </ScrollView>
        ) : (
          <ThreadList
            key={timeZone}
            ref={list}
            items={rows}
            renderItem={renderRow}
            beginning={props.beginning}
            lastOwn={lastOwn}
            onScroll={(distance) => {
              const isAway = distance > AWAY;
              if (isAway !== (left !== null)) setLeft(isAway ? (newest ?? null) : null);
            }}
            contentContainerStyle={styles.list}
          />
        )}
        {left !== null && <ToEnd hasNews={hasNews} onPress={() => list.current?.goToEnd()} />}
        {props.footer}
        <View style={{ height: props.spacer }} />
      </AboveKeyboard>
      {isCovered && <OverPage>{props.children}</OverPage>}
    </View>
  );
}

/** Leads back to the end of a thread that was scrolled up. */
function ToEnd({ hasNews, onPress }: { hasNews: boolean; onPress: () => void }) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <View style={styles.toEndPlace} pointerEvents="box-none">
      <Pressable
        role="button"
        aria-label={hasNews ? 'New messages' : 'Newest messages'}
        onPress={onPress}
        style={({ pressed }) => [styles.toEnd, pressed && styles.pressed]}
      >
        <View style={styles.down}>
          <ChevronIcon color={theme.text} size={18} />
        </View>
        {hasNews && <View style={styles.news} />}
      </Pressable>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { flex: 1, backgroundColor: theme.bg },
  /** "typing…" stands in the room at the lower end. */
  list: { paddingHorizontal: grid.cardX, paddingVertical: 26 },
  emptyList: { flexGrow: 1, padding: grid.cardX },
  /** As high as its button: outside of it, a touch also reaches the list below, and while that scrolls, only stops it. */
  toEndPlace: { height: 60, marginTop: -60, zIndex: 1 },
  toEnd: {
    position: 'absolute',
    right: 12,
    bottom: 12,
    width: 48,
    height: 48,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 24,
    borderWidth: 1,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  pressed: { opacity: 0.7 },
  down: { transform: [{ rotate: '90deg' }] },
  news: {
    position: 'absolute',
    top: 0,
    right: 0,
    width: 13,
    height: 13,
    borderRadius: 7,
    backgroundColor: theme.accent,
  },
  middle: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 10, paddingHorizontal: 24 },
}));
