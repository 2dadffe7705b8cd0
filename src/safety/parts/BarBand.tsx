import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { barBottomOffset, FOOTER_GAP, floatingBarClearance } from '#/ui/frame';
import { spacing } from '#/ui/theme';

/**
 * The foot of a page, where other pages have the tab bar. A person in danger may hold the bar's place twice: only what
 * raises an alarm may stand here, nothing that ends, clears or leaves one.
 */
export function BarBand({ children }: { children?: ReactNode }) {
  const { bottom } = useSafeAreaInsets();
  return (
    <View
      style={[
        styles.band,
        { minHeight: floatingBarClearance(bottom) - bottom, paddingBottom: barBottomOffset(bottom) - bottom },
      ]}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  band: {
    alignSelf: 'stretch',
    justifyContent: 'flex-end',
    paddingTop: FOOTER_GAP,
    // The empty foot of the page's body lies in it.
    marginTop: -spacing.lg,
  },
});
