import { useState } from 'react';
import { Animated, StyleSheet, View } from 'react-native';
import { useT } from '#/i18n';
import { BalancedText } from '#/platform/balancedText';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';
import { HoldArea } from './HoldArea';

type Tone = 'go' | 'safe' | 'danger' | 'onDanger' | 'raise';

interface Props {
  label: string;
  tone?: Tone;
  /** Runs once when a hold completes. */
  onHold: () => unknown;
  disabled?: boolean;
  /** It ends or clears something: a finger that slides off lets go. Says what is still so when another click stops it. */
  ends?: string;
  /** Names the screen reader's action that stands for the hold; a click alone then does nothing. */
  action?: string;
}

/** The confirm control of every act with consequences: it takes two seconds of holding. */
export function HoldButton({ label, tone, disabled = false, ...hold }: Props) {
  const styles = useStyles();
  const t = useT();
  const [progress] = useState(() => new Animated.Value(0));
  return (
    <HoldArea {...hold} label={label} disabled={disabled} progress={progress} style={disabled && styles.off}>
      {(isHolding) => <HoldFace label={isHolding ? t('panic.keep_holding') : label} tone={tone} progress={progress} />}
    </HoldArea>
  );
}

interface FaceProps {
  label: string;
  tone?: Tone;
  progress: Animated.Value;
}

/** What a hold looks like: its fill grows from the left, and the label stays on top. */
export function HoldFace({ label, tone = 'go', progress }: FaceProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { ground, ink } = {
    go: { ground: theme.accent, ink: theme.accentInk },
    safe: { ground: theme.safe, ink: theme.safeInk },
    danger: { ground: theme.danger, ink: theme.dangerInk },
    onDanger: { ground: 'rgba(0,0,0,0.32)', ink: theme.dangerInk },
    raise: { ground: theme.dangerInk, ink: theme.danger },
  }[tone];
  return (
    <View style={[styles.face, { backgroundColor: ground }, tone === 'raise' && styles.large]}>
      <Animated.View
        style={[styles.fill, tone === 'raise' && styles.darkFill, { transform: [{ scaleX: progress }] }]}
      />
      <BalancedText style={[styles.label, tone === 'raise' && styles.largeLabel, { color: ink }]}>{label}</BalancedText>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  face: {
    minHeight: 56,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.sm,
    borderRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
  },
  large: { minHeight: 62, borderRadius: 31 },
  off: { opacity: 0.4 },

  fill: {
    ...StyleSheet.absoluteFill,
    backgroundColor: 'rgba(255,255,255,0.28)',
    transformOrigin: 'left',
    pointerEvents: 'none',
  },
  darkFill: { backgroundColor: theme.danger, opacity: 0.3 },
  label: { ...typography.body, fontWeight: '700', textAlign: 'center' },
  largeLabel: { ...typography.h3, fontWeight: '700' },
}));
