/*
 * Draws a row of small bars as one image for screen readers, described by `label` alone.
 */
import { View } from 'react-native';
import { themedStyles } from '#/ui/theme';

interface Props {
  /**
   * A count, while `current` is an index from 0. Done wins over current: with done 1, current 1
   * and total 3, the first bar is green, the second bright and the third faint.
   */
  done: number;
  current: number;
  total: number;
  label: string;
}

/** One bar for each head turn. */
export function TurnBars({ done, current, total, label }: Props) {
  const styles = useStyles();
  return (
    <View accessible role="img" aria-label={label} style={styles.bars}>
      {Array.from({ length: total }, (_, turn) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: a bar is its place in the row.
          key={turn}
          style={[styles.bar, turn < done ? styles.doneBar : turn === current && styles.currentBar]}
        />
      ))}
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  bars: { flexDirection: 'row', gap: 8 },
  bar: { width: 26, height: 6, borderRadius: 3, backgroundColor: 'rgba(255,255,255,0.25)' },
  doneBar: { backgroundColor: theme.success },
  currentBar: { backgroundColor: theme.textPrimary },
}));
