import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { BalancedText } from '#/platform/balancedText';
import { typography } from '#/ui/theme';
import { themedStyles } from './ThemeProvider';

// What a `BottomSheet` says, and what can be answered.

export function SheetTitle({ children }: { children: string }) {
  const styles = useStyles();
  return (
    <Text role="heading" style={styles.title}>
      {children}
    </Text>
  );
}

export function SheetText({ children }: { children: ReactNode }) {
  const styles = useStyles();
  return <BalancedText style={styles.text}>{children}</BalancedText>;
}

interface MarkProps {
  tone: 'ok' | 'danger' | 'muted';
  sign?: string;
  children: string;
}

/** One of several points, behind its sign. */
export function SheetMark({ tone, sign, children }: MarkProps) {
  const styles = useStyles();
  const usual = tone === 'ok' ? '✓' : '×';
  return (
    <View style={styles.mark}>
      <Text aria-hidden style={[styles.sign, styles[tone]]}>
        {sign ?? usual}
      </Text>
      <BalancedText style={[styles.markText, tone === 'muted' && styles.muted]}>{children}</BalancedText>
    </View>
  );
}

/** The kit's buttons bring their own room at the sides. */
export function SheetActions({ children }: { children: ReactNode }) {
  const styles = useStyles();
  return <View style={styles.actions}>{children}</View>;
}

const useStyles = themedStyles((theme) => ({
  title: { ...typography.h3, lineHeight: 25, color: theme.text },
  text: { marginTop: 4, marginBottom: 8, ...typography.body, lineHeight: 22, color: theme.textSecondary },
  mark: { flexDirection: 'row', gap: 10, marginTop: 10 },
  sign: { width: 16, ...typography.body, fontWeight: '700', lineHeight: 21, textAlign: 'center' },
  markText: { flex: 1, ...typography.body, lineHeight: 22, color: theme.text },
  ok: { color: theme.ok },
  danger: { color: theme.danger },
  muted: { color: theme.muted },
  actions: { marginHorizontal: -18, marginTop: 4 },
}));
