import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { keyboardScroll } from '#/platform/scrolling';
import { spacing } from '#/ui/theme';

interface Props {
  children?: ReactNode;
  /** What to do next: in sight at all times, within the thumb's reach. */
  footer?: ReactNode;
  centred?: boolean;
}

/** Below this height, measured in letters of the usual size, the footer would leave no room to read anything. */
const LOWEST = 400;

/** What there is to read scrolls, what there is to do stands below it. */
export function PageBody({ children, footer, centred = false }: Props) {
  const { height, fontScale } = useWindowDimensions();
  const isCramped = height / fontScale < LOWEST;
  const actions = footer && <View style={styles.footer}>{footer}</View>;
  return (
    <>
      <ScrollView
        {...keyboardScroll}
        showsVerticalScrollIndicator={false}
        style={styles.fill}
        contentContainerStyle={[styles.column, centred && styles.centred]}
      >
        {children}
        {isCramped && actions}
      </ScrollView>
      {!isCramped && actions}
    </>
  );
}

const styles = StyleSheet.create({
  fill: { flex: 1 },
  column: { flexGrow: 1, gap: spacing.md, paddingVertical: spacing.md },
  centred: { justifyContent: 'center', alignItems: 'center' },
  footer: { alignSelf: 'stretch', gap: 12, paddingTop: spacing.sm, paddingBottom: spacing.lg },
});
