import Ionicons from '@expo/vector-icons/Ionicons';
import { ActivityIndicator, Pressable, Text } from 'react-native';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';

interface Props {
  label: string;
  onPress(): void;
  /** "quiet" beside a button that matters more; "danger" for what deletes; "onRed" on the ground of an alarm. */
  tone?: 'accent' | 'quiet' | 'danger' | 'onRed';
  /** A small chevron in front: the way back. */
  isBack?: boolean;
  busy?: boolean;
  disabled?: boolean;
  align?: 'center' | 'flex-start' | 'flex-end';
}

/** A text to tap, for what matters less than the page's button. */
export function TextLink({ label, onPress, tone = 'accent', ...rest }: Props) {
  const { isBack, busy, disabled, align = 'center' } = rest;
  const styles = useStyles();
  const { theme } = useTheme();
  const color = {
    accent: theme.accent,
    quiet: theme.textSecondary,
    danger: theme.dangerText,
    onRed: theme.dangerInk,
  }[tone];
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-busy={busy}
      disabled={disabled || busy}
      onPress={onPress}
      style={({ pressed }) => [styles.link, { alignSelf: align }, (pressed || disabled) && styles.dim]}
    >
      {isBack && <Ionicons name="chevron-back" size={14} color={color} />}
      <Text style={[styles.label, { color }, busy && styles.dim]}>{label}</Text>
      {busy && <ActivityIndicator aria-hidden size="small" color={color} />}
    </Pressable>
  );
}

const useStyles = themedStyles(() => ({
  link: {
    minHeight: 48,
    minWidth: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.xs,
  },
  label: { ...typography.body, flexShrink: 1, textAlign: 'center' },
  dim: { opacity: 0.5 },
}));
