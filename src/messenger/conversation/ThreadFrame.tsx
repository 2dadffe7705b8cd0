import { type ReactElement, type ReactNode, useEffect, useRef } from 'react';
import { type FlatList, KeyboardAvoidingView, ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { LongList } from '#/ui/parts/LongList';
import { useMessengerStack } from '../root/routes';
import { Header } from '../ui/Header';
import { themedStyles } from '../ui/ThemeProvider';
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
  /** Viewers and sheets. They are part of the page: layers of their own would lie above the lock, and above an alarm. */
  children?: ReactNode;
}

/** The frame of one-to-one and group threads: the newest message stands at the end, in sight. */
export function ThreadFrame<Row extends { id: string }>({ rows, renderRow, lastOwn, ...props }: Props<Row>) {
  const styles = useStyles();
  const { top } = useSafeAreaInsets();
  const { goBack } = useMessengerStack();
  const list = useRef<FlatList<Row>>(null);
  const isFirst = useRef(true);

  useEffect(() => {
    if (!isFirst.current) list.current?.scrollToOffset({ offset: 0, animated: false });
    isFirst.current = false;
  }, [lastOwn]);

  return (
    <View style={[styles.page, { paddingTop: top }]}>
      <Header title={props.title} onTitlePress={props.onTitlePress} onBack={goBack} />
      {props.pinned}
      <KeyboardAvoidingView behavior="padding" style={styles.fill}>
        {rows.length === 0 ? (
          <ScrollView keyboardShouldPersistTaps="handled" contentContainerStyle={styles.emptyList}>
            {props.beginning}
            <View style={styles.middle}>{props.empty}</View>
          </ScrollView>
        ) : (
          // Turned upside down: the list begins with the newest message, however long the thread is.
          <LongList
            ref={list}
            inverted
            items={rows.toReversed()}
            renderItem={renderRow}
            ListFooterComponent={props.beginning}
            initialNumToRender={14}
            maxToRenderPerBatch={4}
            maintainVisibleContentPosition={{ minIndexForVisible: 0, autoscrollToTopThreshold: 60 }}
            keyboardShouldPersistTaps="handled"
            style={styles.fill}
            contentContainerStyle={styles.list}
          />
        )}
        {props.footer}
        <View style={{ height: props.spacer }} />
      </KeyboardAvoidingView>
      {props.children}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { flex: 1, backgroundColor: theme.bg },
  fill: { flex: 1 },
  list: { paddingHorizontal: grid.cardX, paddingVertical: 12 },
  emptyList: { flexGrow: 1, padding: grid.cardX },
  middle: { flexGrow: 1, alignItems: 'center', justifyContent: 'center', gap: 10, paddingHorizontal: 24 },
}));
