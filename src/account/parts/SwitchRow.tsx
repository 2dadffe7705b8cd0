/*
 * Lays out a label and an explaining line beside a toggle. The row keeps no state, so the toggle
 * follows `value` and changes when the parent passes a new one.
 */
import { Text, View } from 'react-native';
import { Toggle } from '#/ui/parts/Toggle';
import { themedStyles, typography } from '#/ui/theme';

interface Props {
  label: string;
  /** What the switch does, in a line. */
  line: string;
  value: boolean;
  /**
   * Can be left out where the switch is fixed, together with `disabled`.
   */
  onChange?: (value: boolean) => void;
  disabled?: boolean;
}

/** A row of a `RowCard`. */
export function SwitchRow({ label, line, ...toggle }: Props) {
  const styles = useStyles();
  // The label is passed to the toggle as well as drawn.
  return (
    <View style={styles.row}>
      <View style={styles.words}>
        <Text style={styles.label}>{label}</Text>
        <Text style={styles.line}>{line}</Text>
      </View>
      <Toggle label={label} {...toggle} />
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    minHeight: 64,
    paddingHorizontal: 14,
    paddingVertical: 12,
  },
  words: { flex: 1, gap: 2 },
  label: { ...typography.body, lineHeight: 22, fontWeight: '500', color: theme.textPrimary },
  line: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
}));
