import { Text, View } from 'react-native';
import { Toggle } from '#/ui/parts/Toggle';
import { themedStyles } from '#/ui/theme';
import { framed } from './framed';

interface Props {
  label: string;
  /** What the switch does, in a line. */
  line: string;
  value: boolean;
  onChange?: (value: boolean) => void;
  disabled?: boolean;
}

export function SwitchRow({ label, line, ...toggle }: Props) {
  const styles = useStyles();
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
    ...framed(theme),
  },
  words: { flex: 1, gap: 2 },
  label: { fontSize: 15, lineHeight: 22, fontWeight: '500', color: theme.textPrimary },
  line: { fontSize: 13, lineHeight: 19, color: theme.textSecondary },
}));
