import Ionicons from '@expo/vector-icons/Ionicons';
import { ActivityIndicator, Pressable, type PressableProps, type StyleProp, Text, type ViewStyle } from 'react-native';
import type { IconName } from '#/ui/frame';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';

export interface ActionButtonProps extends Omit<PressableProps, 'style' | 'children'> {
  label: string;
  icon?: IconName;
  tone?: 'accent' | 'danger' | 'success' | 'warning' | 'gold' | 'neutral' | 'onRed';
  /** Colours the border and the label only. */
  outlined?: boolean;
  /** Colours the label only. */
  plain?: boolean;
  /** Shows a spinner; presses are ignored meanwhile. */
  busy?: boolean;
  style?: StyleProp<ViewStyle>;
}

/** The app's button: filled for a page's main action, outlined or plain for the others. */
export function ActionButton({
  label,
  icon,
  tone = 'accent',
  outlined = false,
  plain = false,
  busy = false,
  disabled,
  style,
  ...rest
}: ActionButtonProps) {
  const styles = useStyles();
  const { theme } = useTheme();
  const { ground, ink, edge } = {
    accent: { ground: theme.accent, ink: theme.accentInk, edge: theme.accent },
    danger: { ground: theme.danger, ink: theme.dangerInk, edge: theme.danger },
    success: { ground: theme.success, ink: theme.accentInk, edge: theme.success },
    warning: { ground: theme.warningBg, ink: theme.warning, edge: theme.warningBorder },
    gold: { ground: theme.gold, ink: theme.background, edge: theme.gold },
    onRed: { ground: 'rgba(0,0,0,0.32)', ink: theme.dangerInk, edge: 'transparent' },
    neutral: { ground: theme.surfaceAlt, ink: theme.textPrimary, edge: theme.border },
  }[tone];
  const isFilled = !outlined && !plain;
  const letters = tone === 'danger' ? theme.dangerText : ground;
  const color = isFilled || tone === 'neutral' ? ink : letters;
  return (
    <Pressable
      role="button"
      aria-label={label}
      aria-busy={busy}
      {...rest}
      disabled={busy || disabled === true}
      // Android else fades ground and label each by itself, and the label of a faint button can hardly be read.
      needsOffscreenAlphaCompositing
      style={({ pressed }) => [
        styles.button,
        { borderColor: plain ? 'transparent' : edge, backgroundColor: isFilled ? ground : 'transparent' },
        (busy || disabled) && styles.off,
        pressed && styles.pressed,
        style,
      ]}
    >
      {busy ? (
        <ActivityIndicator aria-hidden color={color} />
      ) : (
        <>
          {icon && <Ionicons name={icon} size={18} color={color} />}
          <Text style={[styles.label, icon && styles.besideIcon, { color }]}>{label}</Text>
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
  off: { opacity: 0.5 },
  pressed: { opacity: 0.8 },
  label: { ...typography.button, flexShrink: 1, textAlign: 'center' },
  besideIcon: { textAlign: 'left' },
}));
