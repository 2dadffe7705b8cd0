import { Animated, StyleSheet, useWindowDimensions, View } from 'react-native';
import type { HomeTab } from '#/navigation';
import { themedStyles, useTheme } from '#/ui/theme';
import { TabFace } from './TabFace';
import { HOME_TABS } from './tabs';

interface Props {
  /** From 0 to 1. */
  progress: Animated.Value;
  sideGap: number;
  active: HomeTab;
}

/**
 * The danger colour that fills the bar during a hold, with the tabs drawn again in a colour that is readable on it. The
 * fill slides in while its tabs slide the opposite way, so that they seem to stand still and only positions are animated.
 */
export function HoldFill({ progress, sideGap, active }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const width = useWindowDimensions().width - 2 * sideGap;
  const shift = (from: number) => ({
    transform: [{ translateX: progress.interpolate({ inputRange: [0, 1], outputRange: [from, 0] }) }],
  });
  return (
    <View style={styles.clip} aria-hidden>
      <Animated.View style={[styles.clip, shift(-width)]}>
        <View style={styles.ground} />
        <Animated.View style={[styles.tabs, shift(width)]}>
          {HOME_TABS.map((row) => (
            <TabFace key={row.tab} row={row} isActive={row.tab === active} ink={theme.dangerInk} />
          ))}
        </Animated.View>
      </Animated.View>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  clip: { ...StyleSheet.absoluteFill, overflow: 'hidden', borderRadius: 999, pointerEvents: 'none' },
  ground: { ...StyleSheet.absoluteFill, backgroundColor: theme.danger, opacity: 0.9 },
  tabs: { flex: 1, flexDirection: 'row' },
}));
