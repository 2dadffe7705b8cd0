import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, Text } from 'react-native';
import type { IconName } from '#/ui/frame';
import { radius, themedStyles, useTheme } from '#/ui/theme';

interface Props {
  icon: IconName;
  label: string;
  /** Absent where there is nothing to act on. */
  onPress?: () => void;
  /** What the user has answered. */
  isChosen?: boolean;
  /** Stands on the red ground of an alarm. */
  onRed?: boolean;
}

/** One way to answer a colleague's alarm. */
export function AnswerTile({ icon, label, onPress, isChosen = false, onRed = false }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  const ink = onRed && !isChosen ? theme.danger : theme.dangerInk;
  return (
    <Pressable
      role="button"
      aria-label={isChosen ? `✓ ${label}` : label}
      disabled={!onPress}
      onPress={onPress}
      style={({ pressed }) => [
        styles.tile,
        onRed && styles.onRed,
        isChosen && styles.chosen,
        pressed && styles.pressed,
        !onPress && styles.off,
      ]}
    >
      <Ionicons aria-hidden name={isChosen ? 'checkmark-circle' : icon} size={28} color={ink} />
      <Text style={[styles.label, { color: ink }]}>{label}</Text>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  tile: {
    flexGrow: 1,
    minHeight: 84,
    gap: 6,
    paddingVertical: 12,
    paddingHorizontal: 4,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
    borderWidth: 2,
    borderColor: 'transparent',
    backgroundColor: theme.danger,
  },
  onRed: { backgroundColor: theme.dangerInk },
  chosen: { borderColor: theme.dangerInk, backgroundColor: 'rgba(0,0,0,0.32)' },
  pressed: { opacity: 0.6 },
  off: { opacity: 0.4 },
  label: { fontSize: 15, fontWeight: '700', textAlign: 'center' },
}));
