/*
 * Draws a labelled row of buttons that works as a single choice. The chosen value lives with the
 * caller, which gets each press through `onChoose` and has to pass the new value back as `chosen`.
 */
import { Pressable, Text, View } from 'react-native';
import { FieldLabel } from '#/ui/kit';
import { radius, spacing, themedStyles, typography } from '#/ui/theme';

/**
 * `Value` is inferred from the options, so `onChoose` receives one of their literal values instead
 * of any string.
 */
interface Props<Value extends string> {
  label: string;
  options: readonly { value: Value; label: string }[];
  /**
   * Null, or a string that matches no option, leaves every button unselected.
   */
  chosen: string | null;
  onChoose(value: Value): void;
}

/** A few answers side by side, of which one is chosen. */
export function Choices<Value extends string>({ label, options, chosen, onChoose }: Props<Value>) {
  const styles = useStyles();
  return (
    <View role="group" aria-label={label} style={styles.question}>
      <FieldLabel>{label}</FieldLabel>
      <View style={styles.row}>
        {options.map((option) => {
          // Drives both the look and the state told to screen readers. Pressing the chosen button
          // calls `onChoose` again with the same value; it does not clear the choice.
          const isChosen = option.value === chosen;
          return (
            <Pressable
              key={option.value}
              role="button"
              accessibilityState={{ selected: isChosen }}
              onPress={() => onChoose(option.value)}
              style={[styles.choice, isChosen && styles.chosen]}
            >
              <Text style={[styles.label, isChosen && styles.chosenLabel]}>{option.label}</Text>
            </Pressable>
          );
        })}
      </View>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  question: { gap: 6 },
  row: { flexDirection: 'row', flexWrap: 'wrap', gap: spacing.sm },
  choice: {
    minHeight: 48,
    justifyContent: 'center',
    paddingHorizontal: spacing.md,
    backgroundColor: theme.surface,
    borderRadius: radius.pill,
    borderWidth: 1,
    borderColor: theme.border,
  },
  chosen: { borderColor: theme.accent, backgroundColor: `${theme.accent}22` },
  label: { ...typography.body, color: theme.textPrimary },
  chosenLabel: { fontWeight: '600', color: theme.accent },
}));
