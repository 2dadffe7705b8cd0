import { View } from 'react-native';
import { themedStyles } from '#/ui/theme';

const STEPS = [1, 2, 3, 4];

export function StepDots({ current }: { current: number }) {
  const styles = useStyles();
  return (
    <View style={styles.row}>
      {STEPS.map((step) => (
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
