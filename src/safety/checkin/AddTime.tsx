/*
 * Shows a label above a row of chips, one for each entry of `EXTEND_MINUTES`, and hands the
 * minutes of a pressed chip to `onAdd`. It keeps no state of its own: the caller carries out the
 * change and sets `disabled`, which blocks and dims the whole row at once.
 */
import { Pressable, Text, View } from 'react-native';
import { useT } from '#/i18n';
import { radius, spacing, themedStyles, typography } from '#/ui/theme';
import { EqualRow } from '../parts/EqualRow';
import { EXTEND_MINUTES } from './rules';

/**
 * The minutes double as the React key, so the entries of `EXTEND_MINUTES` must differ from one
 * another.
 */
export function AddTime({ disabled, onAdd }: { disabled: boolean; onAdd: (minutes: number) => void }) {
  const styles = useStyles();
  const t = useT();
  return (
    <View style={styles.box}>
      <Text style={styles.label}>{t('panic.add_time')}</Text>
      <EqualRow>
        {EXTEND_MINUTES.map((minutes) => (
          <Pressable
            key={minutes}
            role="button"
            disabled={disabled}
            onPress={() => onAdd(minutes)}
            style={({ pressed }) => [styles.chip, (pressed || disabled) && styles.dim]}
          >
            <Text style={styles.chipLabel}>{t('panic.extend_mins', { m: minutes })}</Text>
          </Pressable>
        ))}
      </EqualRow>
    </View>
  );
}

/**
 * `minHeight`, not a fixed height, lets a chip grow when large type wraps its label.
 */
const useStyles = themedStyles((theme) => ({
  box: { gap: spacing.sm },
  label: { ...typography.bodyBold, textAlign: 'center', color: theme.textSecondary },
  chip: {
    flexGrow: 1,
    minHeight: 48,
    paddingHorizontal: 4,
    paddingVertical: spacing.sm,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: theme.border,
    backgroundColor: theme.surface,
  },
  dim: { opacity: 0.5 },
  chipLabel: { ...typography.bodyBold, textAlign: 'center', color: theme.textPrimary },
}));
