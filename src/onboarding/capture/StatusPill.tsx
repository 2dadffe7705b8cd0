/*
 * Shows a short status at once but passes it to `useSaid` only after it has stood unchanged for
 * 600 ms. The two paths are separate: `text` is drawn directly, while `steady` trails behind it
 * through a timer.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import { useEffect, useState } from 'react';
import { Text, View } from 'react-native';
import { useSaid } from '#/ui/reader';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';

/** What the camera sees may change with every picture. What is said has stood for a moment. */
const STEADY_MS = 600;

/** The one thing to do now, or that it is done. */
export function StatusPill({ good, text }: { good: boolean; text: string }) {
  const styles = useStyles();
  const { theme } = useTheme();
  // Trails `text` and is never drawn.
  const [steady, setSteady] = useState('');
  useEffect(() => {
    // Each new text starts the wait again. If one comes at 0 ms and another at 400, the first is
    // dropped and the second is passed on at 1000.
    const timer = setTimeout(() => setSteady(text), STEADY_MS);
    // Also stops the timer when the pill is unmounted.
    return () => clearTimeout(timer);
  }, [text]);
  useSaid(steady);
  return (
    <View style={[styles.pill, good && styles.goodPill]}>
      {good && <Ionicons name="checkmark" size={22} color={theme.white} />}
      <Text maxFontSizeMultiplier={1.2} style={[styles.pillText, good && styles.goodPillText]}>
        {text}
      </Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  pill: {
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    gap: spacing.sm,
    minHeight: 48,
    paddingHorizontal: 20,
    paddingVertical: spacing.sm,
    borderRadius: radius.pill,
    backgroundColor: 'rgba(255,255,255,0.12)',
  },
  goodPill: { backgroundColor: theme.successBorder },
  pillText: {
    flexShrink: 1,
    ...typography.h3,
    lineHeight: 26,
    fontWeight: '500',
    textAlign: 'center',
    color: theme.textPrimary,
  },
  goodPillText: { fontWeight: '700', color: theme.white },
}));
