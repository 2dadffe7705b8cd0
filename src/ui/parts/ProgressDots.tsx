import { View } from 'react-native';
import { themedStyles } from '#/ui/theme';

/** Shows which step of a short sequence this is, a dot for each. */
export function ProgressDots({ current, total }: { current: number; total: number }) {
  const styles = useStyles();
  return (
    <View style={styles.row}>
      {Array.from({ length: total }, (_, index) => index + 1).map((step) => (
        <View key={step} style={[styles.dot, step < current && styles.done, step === current && styles.current]} />
      ))}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  row: { flexDirection: 'row', justifyContent: 'center', gap: 8 },
  dot: { width: 8, height: 8, borderRadius: 4, backgroundColor: theme.border },
  done: { backgroundColor: theme.textMuted },
  current: { backgroundColor: theme.accent },
}));
