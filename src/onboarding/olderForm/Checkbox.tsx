import Ionicons from '@expo/vector-icons/Ionicons';
import { Pressable, View } from 'react-native';
import { themedStyles, useTheme } from '#/ui/theme';

interface Props {
  checked: boolean;
  onToggle(): void;
  /** What is agreed to, for screen readers. */
  label?: string;
}

export function Checkbox({ checked, onToggle, label }: Props) {
  const styles = useStyles();
  const { theme } = useTheme();
  return (
    <Pressable role="checkbox" aria-checked={checked} aria-label={label} onPress={onToggle} style={styles.target}>
      <View style={[styles.box, checked && styles.checked]}>
        {checked && <Ionicons name="checkmark" size={12} color={theme.white} />}
      </View>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  // The touch target is larger than the box.
  target: { width: 48, height: 48, margin: -16, alignItems: 'center', justifyContent: 'center' },
  box: {
    width: 16,
    height: 16,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 3,
    borderWidth: 1,
    borderColor: theme.border,
  },
  checked: { backgroundColor: theme.accent, borderColor: theme.accent },
}));
