import Ionicons from '@expo/vector-icons/Ionicons';
import { ActivityIndicator, Pressable, type StyleProp, Text, type ViewStyle } from 'react-native';
import type { IconName } from '#/ui/frame';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';

interface Props {
  label: string;
  onPress: () => void;
  icon?: IconName;
  tone?: 'accent' | 'danger' | 'success';
  /** Only its outline and its words are in the colour. */
  outlined?: boolean;
  busy?: boolean;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function ActionButton({
  label,
  onPress,
  icon,
  tone = 'accent',
  outlined = false,
  busy = false,
  disabled = false,
  style,
}: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const colour = theme[tone];
  const ink = outlined ? colour : tone === 'danger' ? theme.dangerInk : theme.accentInk;
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-busy={busy}
      disabled={busy || disabled}
      onPress={onPress}
      style={({ pressed }) => [
        styles.button,
        { borderColor: colour, backgroundColor: outlined ? 'transparent' : colour },
        disabled && styles.off,
        pressed && styles.pressed,
        style,
      ]}
    >
      {busy ? (
        <ActivityIndicator color={ink} />
      ) : (
        <>
          {icon && <Ionicons name={icon} size={18} color={ink} />}
          <Text style={[styles.label, icon && styles.besideIcon, { color: ink }]}>{label}</Text>
        </>
      )}
    </Pressable>
  );
}

const useStyles = themedStyles(() => ({
  button: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: spacing.sm,
    paddingHorizontal: spacing.md,
    paddingVertical: 10,
    borderWidth: 1,
    borderRadius: radius.md,
  },
  off: { opacity: 0.45 },
  pressed: { opacity: 0.75 },
  label: { ...typography.button, flexShrink: 1, textAlign: 'center' },
  besideIcon: { textAlign: 'left' },
}));
