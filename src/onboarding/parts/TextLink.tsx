/*
 * Draws a pressable label, with an optional chevron before it and a spinner after it while work is
 * under way. Busy and disabled both stop presses but look different: disabled dims the whole link,
 * busy only the label, so that the spinner keeps its full strength.
 */
import Ionicons from '@expo/vector-icons/Ionicons';
import { ActivityIndicator, Pressable, Text } from 'react-native';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';

interface Props {
  label: string;
  onPress(): void;
  /** A small chevron in front: the way back. */
  isBack?: boolean;
  /**
   * Blocks presses by itself; a caller need not pass `disabled` as well.
   */
  isBusy?: boolean;
  disabled?: boolean;
  align?: 'center' | 'flex-start' | 'flex-end';
}

/** A way on that takes second place to the page's button. */
export function TextLink({ label, onPress, isBack, isBusy, disabled, align = 'center' }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-busy={isBusy}
      disabled={disabled || isBusy}
      onPress={onPress}
      style={({ pressed }) => [styles.link, { alignSelf: align }, (pressed || disabled) && styles.dim]}
    >
      {isBack && <Ionicons name="chevron-back" size={14} color={theme.accent} />}
      <Text style={[styles.label, isBusy && styles.dim]}>{label}</Text>
      {isBusy && <ActivityIndicator aria-hidden size="small" color={theme.accent} />}
    </Pressable>
  );
}

/**
 * `dim` can apply to the link and its label at once: disabled and busy together leave the label at
 * 0.5 × 0.5 = 0.25.
 */
const useStyles = themedStyles((theme) => ({
  link: { minHeight: 48, flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: spacing.xs },
  label: { ...typography.body, flexShrink: 1, textAlign: 'center', color: theme.accent },
  dim: { opacity: 0.5 },
}));
