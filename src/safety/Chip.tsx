import { Pressable, Text } from 'react-native';
import { radius, spacing, themedStyles } from '#/ui/theme';

interface Props {
  label: string;
  onPress: () => void;
  isChosen: boolean;
}

/** One of a few choices that exclude each other; they share the width of their row. */
export function Chip({ label, onPress, isChosen }: Props) {
  const styles = useStyles();
  return (
    <Pressable
      role="radio"
      aria-checked={isChosen}
      onPress={onPress}
      style={({ pressed }) => [styles.chip, isChosen && styles.chosen, pressed && styles.pressed]}
    >
      <Text style={[styles.label, isChosen && styles.chosenLabel]}>{label}</Text>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  chip: {
    flexGrow: 1,
    minHeight: 48,
    paddingHorizontal: 10,
    paddingVertical: spacing.sm,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  chosen: { borderColor: theme.accent, backgroundColor: theme.accent },
  pressed: { opacity: 0.7 },
  label: { fontSize: 15, fontWeight: '600', textAlign: 'center', color: theme.textPrimary },
  chosenLabel: { color: theme.accentInk },
}));
