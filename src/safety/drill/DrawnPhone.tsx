import type { ReactNode } from 'react';
import { useWindowDimensions, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useLowWindow } from '#/ui/frame';
import { spacing, themedStyles } from '#/ui/theme';

/** What the page keeps for its header, the words under the drawing and the steps; less on a low phone. */
const REST = { usual: 362, low: 340 };
const LEAST = 216;
const LARGEST = 400;

/** How high a phone can be drawn on this page. */
export function useDrawnHeight(): number {
  const { height, fontScale } = useWindowDimensions();
  const { top, bottom } = useSafeAreaInsets();
  const rest = useLowWindow() ? REST.low : REST.usual;
  return Math.min(LARGEST, Math.max(LEAST, height - top - bottom - rest * fontScale));
}

interface Props {
  /** For three things side by side. */
  isWide?: boolean;
  /** It shows the page of an alarm. */
  isRed?: boolean;
  children: ReactNode;
}

/** A whole phone. What is tried out stands on its screen, away from the places where the app's own controls are. */
export function DrawnPhone({ isWide = false, isRed = false, children }: Props) {
  const styles = useStyles();
  const height = useDrawnHeight();
  const width = Math.max(isWide ? 290 : 212, 0.58 * height);
  return (
    <View style={[styles.phone, { width, maxWidth: '100%', minHeight: height }]}>
      <View style={styles.speaker} />
      <View style={[styles.screen, isRed && styles.red]}>{children}</View>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  phone: {
    gap: 6,
    padding: 7,
    borderWidth: 3,
    borderRadius: 36,
    borderColor: theme.textSecondary,
    backgroundColor: theme.surface,
  },
  speaker: { alignSelf: 'center', width: 44, height: 5, borderRadius: 3, backgroundColor: theme.textSecondary },
  screen: { flex: 1, padding: spacing.sm, borderRadius: 26, backgroundColor: theme.background },
  red: { backgroundColor: theme.danger },
}));
