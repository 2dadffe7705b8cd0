import { ActivityIndicator, Pressable, type PressableProps, type StyleProp, Text, type ViewStyle } from 'react-native';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';

interface Props extends Omit<PressableProps, 'style' | 'children'> {
  label: string;
  variant?: 'primary' | 'secondary' | 'ghost';
  loading?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function AppButton({ label, variant = 'primary', loading = false, disabled, style, ...rest }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const isOff = loading || disabled === true;
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-busy={loading}
      {...rest}
      disabled={isOff}
      style={({ pressed }) => [
        styles.button,
        variant in styles && styles[variant],
        isOff ? styles.off : pressed && styles.pressed,
        style,
      ]}
    >
      {loading ? (
        <ActivityIndicator aria-hidden color={theme.textPrimary} />
      ) : (
        <Text
          style={[styles.label, variant === 'primary' && styles.primaryLabel, variant === 'ghost' && styles.ghostLabel]}
        >
          {label}
        </Text>
      )}
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  button: {
    minHeight: 50,
    paddingHorizontal: spacing.md,
    paddingVertical: spacing.sm,
    borderRadius: radius.md,
    alignItems: 'center',
    justifyContent: 'center',
  },
  primary: { backgroundColor: theme.accent },
  secondary: { backgroundColor: theme.surfaceAlt, borderWidth: 1, borderColor: theme.border },
  ghost: {},
  off: { opacity: 0.5 },
  pressed: { opacity: 0.8 },
  label: { ...typography.button, color: theme.textPrimary, textAlign: 'center' },
  // The same ink as on every other accent fill: light letters on it are hard to read at night.
  primaryLabel: { color: theme.accentInk },
  ghostLabel: { color: theme.accent },
}));
