import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, type StyleProp, Text, type ViewStyle } from 'react-native';
import type { IconName } from '#/ui/frame';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';

interface Props {
  label: string;
  isChosen: boolean;
  onPress: () => void;
  icon?: IconName;
  /** "radio" where only one of several can be chosen. */
  role?: 'radio' | 'checkbox';
  /** "tinted" for long groups, in which many can be chosen. */
  tone?: 'accent' | 'success' | 'tinted';
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function Chip({
  label,
  isChosen,
  onPress,
  icon,
  role = 'checkbox',
  tone = 'accent',
  disabled = false,
  style,
}: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const chosen = {
    accent: { edge: theme.accent, ground: theme.accent, ink: theme.accentInk },
    success: { edge: theme.success, ground: theme.success, ink: theme.accentInk },
    tinted: { edge: theme.success, ground: theme.successBg, ink: theme.success },
  }[tone];
  return (
    <Pressable
      role={role}
      aria-checked={isChosen}
      disabled={disabled}
      needsOffscreenAlphaCompositing
      onPress={onPress}
      style={({ pressed }) => [
        styles.chip,
        isChosen && { borderColor: chosen.edge, backgroundColor: chosen.ground },
        disabled && styles.off,
        pressed && styles.pressed,
        style,
      ]}
    >
      {icon && <Ionicons name={icon} size={17} color={isChosen ? chosen.ink : theme.textSecondary} />}
      <Text style={[styles.label, !!icon && styles.besideIcon, isChosen && { color: chosen.ink }]}>{label}</Text>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  chip: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.sm,
    paddingHorizontal: 12,
    paddingVertical: spacing.sm,
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  off: { opacity: 0.4 },
  pressed: { opacity: 0.7 },
  label: { flexShrink: 1, ...typography.bodyBold, textAlign: 'center', color: theme.textPrimary },
  besideIcon: { flex: 1, textAlign: 'left' },
}));
