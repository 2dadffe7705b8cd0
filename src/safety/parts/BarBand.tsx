import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { barBottomOffset, footerBarTop } from '#/ui/frame';
import { spacing } from '#/ui/theme';

/** Kept free above the bar's place: a thumb that misses it must not end or leave an alarm. */
const CLEARANCE = 32;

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
        { minHeight: footerBarTop(bottom) + CLEARANCE - bottom, paddingBottom: barBottomOffset(bottom) - bottom },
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
    paddingTop: CLEARANCE,
    // The empty foot of the page's body lies in it.
    marginTop: -spacing.lg,
  },
});
