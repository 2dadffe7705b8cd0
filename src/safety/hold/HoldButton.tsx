import { useState } from 'react';
import { Animated, Pressable, StyleSheet, Text, type ViewStyle } from 'react-native';
import { spacing, themedStyles, useTheme } from '#/ui/theme';
import { useHold } from './useHold';

type Tone = 'go' | 'safe' | 'danger' | 'onDanger';

interface Props {
  label: string;
  holdingLabel?: string;
  tone?: Tone;
  /** Runs once when a hold completes. */
  onHold: () => void;
  disabled?: boolean;
  /** Follows the hold from 0 to 1, for a page that shows it in another place as well. */
  progress?: Animated.Value;
}

/** Only lifting the finger ends a hold: it may tremble, slide off the button or drag at the page. */
const steady = { cancelable: false, blockNativeResponder: true, pressRetentionOffset: 10_000, onLongPress: () => {} };
/** The same in a browser, which would scroll or select instead. */
const still = { touchAction: 'none', userSelect: 'none' } as ViewStyle;

/** The confirm control of every act with consequences: it takes two seconds of holding. */
export function HoldButton({ label, holdingLabel, tone = 'go', onHold, disabled = false, progress }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const [ownProgress] = useState(() => new Animated.Value(0));
  const filled = progress ?? ownProgress;
  const { isHolding, ...handlers } = useHold(onHold, filled);
  const { ground, ink } = {
    go: { ground: theme.accent, ink: theme.accentInk },
    safe: { ground: theme.safe, ink: theme.safeInk },
    danger: { ground: theme.danger, ink: theme.dangerInk },
    onDanger: { ground: 'rgba(0,0,0,0.32)', ink: theme.dangerInk },
  }[tone];

  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-busy={isHolding}
      disabled={disabled}
      {...steady}
      {...handlers}
      style={[styles.button, still, { backgroundColor: ground }, disabled && styles.off]}
    >
      <Animated.View style={[styles.fill, { transform: [{ scaleX: filled }] }]} />
      <Text style={[styles.label, { color: ink }]}>{isHolding ? (holdingLabel ?? label) : label}</Text>
    </Pressable>
  );
}

const useStyles = themedStyles(() => ({
  button: {
    minHeight: 56,
    paddingHorizontal: spacing.lg,
    paddingVertical: spacing.sm,
    borderRadius: 28,
    alignItems: 'center',
    justifyContent: 'center',
    overflow: 'hidden',
  },
  off: { opacity: 0.4 },
  fill: {
    ...StyleSheet.absoluteFill,
    backgroundColor: 'rgba(255,255,255,0.28)',
    transformOrigin: 'left',
    pointerEvents: 'none',
  },
  label: { fontSize: 15, fontWeight: '700', textAlign: 'center' },
}));
