import { type ReactNode, type RefObject, useRef } from 'react';
import { Keyboard, type LayoutChangeEvent, ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { keyboardScroll } from '#/platform/scrolling';
import { spacing } from '#/ui/theme';
import { AboveKeyboard } from './AboveKeyboard';
import { SlidingBanner } from './SlidingBanner';

interface Props {
  children?: ReactNode;
  /** The page's buttons: always visible, within the thumb's reach. */
  footer?: ReactNode;
  centred?: boolean;
  /** What went wrong. It stays in sight however far the page has been scrolled. */
  message?: string | null;
  /** Below this height, measured in letters of the usual size, the footer scrolls with the page. */
  lowest?: number;
  /** For a page that scrolls to something itself. */
  scrollRef?: RefObject<ScrollView | null>;
}

/** Below it most footers would leave no room to read anything. */
const LOWEST = 400;

/** Scrolling content with the page's buttons in a fixed footer below it. The keyboard covers neither. */
export function PageBody({ children, footer, centred = false, message, lowest = LOWEST, scrollRef }: Props) {
  const { height, fontScale } = useWindowDimensions();
  const isCramped = height / fontScale < lowest;
  const ownRef = useRef<ScrollView>(null);
  const content = scrollRef ?? ownRef;
  const scrolled = useRef(0);
  const footerHeight = useRef<number | null>(null);

  /** A footer that grows while somebody types, to say what is wrong, would cover the field that is typed in. */
  function keepInSight({ nativeEvent }: LayoutChangeEvent) {
    const { height: newHeight } = nativeEvent.layout;
    const grown = newHeight - (footerHeight.current ?? newHeight);
    footerHeight.current = newHeight;
    if (grown !== 0 && Keyboard.isVisible())
      content.current?.scrollTo({ y: Math.max(0, scrolled.current + grown), animated: false });
  }

  const actions = footer && (
    <View onLayout={isCramped ? undefined : keepInSight} style={styles.footer}>
      {footer}
    </View>
  );
  return (
    <AboveKeyboard>
      <SlidingBanner message={message} inset={spacing.sm} />
      <ScrollView
        {...keyboardScroll}
        ref={content}
        onScroll={({ nativeEvent }) => {
          scrolled.current = nativeEvent.contentOffset.y;
        }}
        scrollEventThrottle={32}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        style={styles.fill}
        contentContainerStyle={[styles.column, !!footer && styles.aboveFooter, centred && styles.centred]}
      >
        {children}
        {isCramped && actions}
      </ScrollView>
      {!isCramped && actions}
    </AboveKeyboard>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  column: { flexGrow: 1, gap: spacing.md, paddingVertical: spacing.md },
  aboveFooter: { paddingBottom: spacing.sm },
  centred: { justifyContent: 'center', alignItems: 'center' },
  footer: { alignSelf: 'stretch', gap: 12, paddingTop: spacing.sm, paddingBottom: spacing.lg },
});
