/*
 * Draws the small parts laid around a camera picture: a header row, a step label, a status pill
 * and a row of progress bars. They hold no state of their own, so what they show changes when the
 * parent passes new props. Their looks come from one themed style sheet at the end, where a base
 * style comes first and a variant overrides part of it.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import type { ReactNode } from 'react';
import { Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { radius, spacing, themedStyles, useTheme } from '#/ui/theme';

/** What the two camera screens share. Their texts are read at arm's length. */

interface HeaderProps {
  /** Without it there is no way back, and the middle stays where it is. */
  onBack?: () => void;
  children?: ReactNode;
}

/**
 * Both sides are 44 wide whether or not a back button is drawn, and the middle takes the rest, so
 * the children stay centred in the row. If one side's width changes, the other's must too.
 */
export function CaptureHeader({ onBack, children }: HeaderProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const t = useT();
  return (
    <View style={styles.header}>
      {onBack ? (
        <Pressable
          role="button"
          aria-label={t('common.back')}
          hitSlop={8}
          onPress={onBack}
          style={({ pressed }) => [styles.side, styles.back, pressed && styles.pressed]}
        >
          <Ionicons name="chevron-back" size={24} color={theme.textPrimary} />
        </Pressable>
      ) : (
        <View style={styles.side} />
      )}
      <View style={styles.middle}>{children}</View>
      <View style={styles.side} />
    </View>
  );
}

/** Where the user is in the form that opened the camera; nothing where it does not say. */
export function StepLabel({ step, total }: { step?: number; total?: number }) {
  const styles = useStyles();
  const t = useT();
  // Steps count from 1: a step or total of 0 hides the label just as a missing one does. The
  // ternary turns that 0 into null, because React Native cannot draw a bare number outside a Text.
  return step && total ? <Text style={styles.step}>{t('idCapture.step_of', { n: step, total })}</Text> : null;
}

/** The one thing to do now, or that it is done. */
export function StatusPill({ good, text }: { good: boolean; text: string }) {
  const styles = useStyles();
  const { theme } = useTheme();
  // The same View stays mounted while its text changes, which lets a screen reader announce the
  // new words without cutting off what it is saying.
  return (
    <View aria-live="polite" style={[styles.pill, good && styles.goodPill]}>
      {good && <Ionicons name="checkmark" size={22} color={theme.white} />}
      <Text style={[styles.pillText, good && styles.goodPillText]}>{text}</Text>
    </View>
  );
}

interface TurnBarsProps {
  done: number;
  current: number;
  total: number;
  label: string;
}

export function TurnBars({ done, current, total, label }: TurnBarsProps) {
  const styles = useStyles();
  // A done bar wins over the current one. With done 1, current 1 and total 3, bar 0 is drawn as
  // done, bar 1 as current, and bar 2 keeps the faint base colour.
  return (
    <View accessible role="img" aria-label={label} style={styles.bars}>
      {Array.from({ length: total }, (_, turn) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its place in the row.
          key={turn}
          style={[styles.bar, turn < done ? styles.doneBar : turn === current && styles.currentBar]}
        />
      ))}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  header: { flexDirection: 'row', alignItems: 'center', paddingHorizontal: spacing.md, paddingVertical: spacing.sm },
  side: { width: 44, height: 44 },
  back: { alignItems: 'center', justifyContent: 'center', borderRadius: 22, backgroundColor: 'rgba(255,255,255,0.08)' },
  pressed: { opacity: 0.6 },
  middle: { flex: 1, alignItems: 'center' },
  step: { fontSize: 15, color: theme.textSecondary },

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
    fontSize: 19,
    lineHeight: 25,
    fontWeight: '500',
    textAlign: 'center',
    color: theme.textPrimary,
  },
  goodPillText: { fontWeight: '700', color: theme.white },

  bars: { flexDirection: 'row', gap: 8 },
  bar: { width: 26, height: 6, borderRadius: 3, backgroundColor: 'rgba(255,255,255,0.25)' },
  doneBar: { backgroundColor: theme.success },
  currentBar: { backgroundColor: theme.textPrimary },
}));
