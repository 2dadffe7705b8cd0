import { memo, type ReactElement, type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import {
  type FlatList,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  type StyleProp,
  StyleSheet,
  type ViewStyle,
} from 'react-native';
import { useScreenReader } from '#/platform/screenReader';
import { LongList } from './LongList';

interface Props<Item> {
  /** The newest one is the last. */
  items: readonly Item[];
  renderItem(item: Item): ReactElement;
  /** Above the first message; it scrolls with them. */
  beginning?: ReactElement | null;
  /** The newest own message: sending one leads to the end. */
  lastOwn?: string;
  /** Told how far, in points, the list is scrolled up from its end. */
  onScroll?(distance: number): void;
  contentContainerStyle?: StyleProp<ViewStyle>;
  ref?: Ref<{ goToEnd(): void }>;
}

/** For a screen reader so many messages are drawn at first, and again when it comes near the first of them. */
const PART = 40;
/** Closer to its end than this, in points, the list stays there when messages come. */
const NEAR = 60;

/**
 * The messages of a thread, which opens at its end. An inverted list begins there without drawing the others, but Android
 * reads it out from the newest message back. A screen reader gets the messages in the order of the page.
 */
export function ThreadList<Item extends { id: string }>({
  items,
  renderItem,
  beginning,
  lastOwn,
  onScroll,
  contentContainerStyle,
  ref,
}: Props<Item>) {
  const isRead = useScreenReader();
  const inverted = useRef<FlatList<Item>>(null);
  const inOrder = useRef<ScrollView>(null);
  const isAtEnd = useRef(true);
  const [start, setStart] = useState(() => Math.max(0, items.length - PART));
  // Messages may have disappeared meanwhile.
  const first = Math.min(start, Math.max(0, items.length - PART));

  function goToEnd(animated: boolean) {
    isAtEnd.current = true;
    inverted.current?.scrollToOffset({ offset: 0, animated });
    inOrder.current?.scrollToEnd({ animated: false });
  }
  useImperativeHandle(ref, () => ({ goToEnd: () => goToEnd(true) }));
  useEffect(() => goToEnd(false), [lastOwn]);

  const shared = {
    scrollEventThrottle: 100,
    keyboardShouldPersistTaps: 'handled',
    style: styles.list,
  } as const;

  if (!isRead) {
    return (
      <LongList
        {...shared}
        ref={inverted}
        inverted
        items={items.toReversed()}
        renderItem={renderItem}
        ListFooterComponent={beginning}
        initialNumToRender={14}
        maxToRenderPerBatch={4}
        maintainVisibleContentPosition={{ minIndexForVisible: 0, autoscrollToTopThreshold: NEAR }}
        onScroll={({ nativeEvent }) => onScroll?.(nativeEvent.contentOffset.y)}
        contentContainerStyle={contentContainerStyle}
      />
    );
  }

  const stayAtEnd = () => {
    if (isAtEnd.current) goToEnd(false);
  };
  function follow({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) {
    const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
    const distance = contentSize.height - layoutMeasurement.height - contentOffset.y;
    isAtEnd.current = distance < NEAR;
    if (contentOffset.y < layoutMeasurement.height) setStart(Math.max(0, first - PART));
    onScroll?.(distance);
  }
  return (
    <ScrollView
      {...shared}
      ref={inOrder}
      maintainVisibleContentPosition={{ minIndexForVisible: 0 }}
      onLayout={stayAtEnd}
      onContentSizeChange={stayAtEnd}
      onScroll={follow}
      contentContainerStyle={[styles.inOrder, contentContainerStyle]}
    >
      {first === 0 && beginning}
      {items.slice(first).map((item) => (
        <Row key={item.id} item={item} render={renderItem as RowProps['render']} />
      ))}
    </ScrollView>
  );
}

interface RowProps {
  item: unknown;
  render(item: unknown): ReactElement;
}

const Row = memo(({ item, render }: RowProps) => render(item));

const styles = StyleSheet.create({
  list: { flex: 1 },
  /** A short thread stands at the end of the page. */
  inOrder: { flexGrow: 1, justifyContent: 'flex-end' },
});
