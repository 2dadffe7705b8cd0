/*
 * Draws the way through the wizard as thin bars, grouped into the parts of `STEP_PARTS`. Steps
 * below `current` look done, the equal one stands out and later ones keep the track colour, so
 * `current` must use the same numbering. A screen reader gets one labelled progress bar instead of
 * the single pieces.
 */
import { View } from 'react-native';
import { useT } from '#/i18n';
import { spacing, themedStyles } from '#/ui/theme';
import { STEP_COUNT, STEP_PARTS } from './rules';

export function StepDots({ current }: { current: number }) {
  const styles = useStyles();
  const t = useT();
  return (
    <View
      role="progressbar"
      accessible
      aria-label={t('idCapture.step_of', { n: current, total: STEP_COUNT })}
      aria-valuemin={0}
      aria-valuemax={STEP_COUNT}
      aria-valuenow={current}
      style={styles.row}
    >
      {STEP_PARTS.map((steps) => (
        <View key={steps[0]} style={[styles.part, { flex: steps.length }]}>
          {steps.map((step) => (
            <View key={step} style={[styles.bar, step < current && styles.done, step === current && styles.current]} />
          ))}
        </View>
      ))}
    </View>
  );
}

/**
 * A part takes its step count as flex, 3 for three steps, which keeps the bars of all parts nearly
 * equally wide.
 */
const useStyles = themedStyles((theme) => ({
  row: { flexDirection: 'row', gap: 12 },
  part: { flexDirection: 'row', gap: spacing.xs },
  bar: { flex: 1, height: 4, borderRadius: 2, backgroundColor: theme.ringTrack },
  done: { backgroundColor: theme.textMuted },
  current: { backgroundColor: theme.accent },
}));
