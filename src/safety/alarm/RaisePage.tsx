import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useStack } from '#/navigation';
import { SaidText } from '#/ui/reader';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';

/** A page that is about to raise the alarm, with one cross to leave by. */
export function RaisePage({ closeLabel, children }: { closeLabel: string; children: ReactNode }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const insets = useSafeAreaInsets();
  const { canGoBack, goBack, navigate } = useStack();
  return (
    <View style={[styles.page, { paddingTop: insets.top, paddingBottom: insets.bottom }]}>
      <Pressable
        role="button"
        aria-label={closeLabel}
        hitSlop={12}
        onPress={() => (canGoBack() ? goBack() : navigate('Launcher'))}
        style={styles.close}
      >
        <Ionicons aria-hidden name="close" size={32} color={theme.dangerInk} />
      </Pressable>
      {children}
    </View>
  );
}

interface SignProps {
  /** The ring, with what stands in it. */
  children: ReactNode;
  hint: string;
  /** The hint tells what has begun, and is said. */
  isNews?: boolean;
  /** Keeps its place when empty, so that nothing jumps. */
  sub?: string;
}

/** The one thing to look at: a large ring, and what it says. */
export function RaiseSign({ children, hint, isNews = false, sub }: SignProps) {
  const styles = useStyles();
  return (
    <View style={styles.middle}>
      {children}
      <SaidText says={isNews && hint} role="heading" style={styles.hint}>
        {hint}
      </SaidText>
      {sub !== undefined && <Text style={styles.sub}>{sub}</Text>}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  page: { flex: 1, backgroundColor: theme.danger },
  close: { width: 48, height: 48, margin: spacing.sm, alignItems: 'center', justifyContent: 'center' },
  middle: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: spacing.md, paddingHorizontal: spacing.lg },
  hint: { ...typography.h2, marginTop: spacing.md, textAlign: 'center', color: theme.dangerInk },
  sub: {
    minHeight: 24,
    ...typography.h3,
    lineHeight: 26,
    fontWeight: '400',
    textAlign: 'center',
    color: theme.dangerInk,
  },
}));
