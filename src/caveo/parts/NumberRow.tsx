import { Pressable, Text } from 'react-native';
import { useStack } from '#/navigation';
import { themedStyles, typography } from '#/ui/theme';
import type { ContactCheckRow } from '../lookup';
import { VerdictLine } from './VerdictLine';

interface Props {
  row: ContactCheckRow;
  /** Says more about the number. */
  note?: string;
  /** The check is out of date: a warning still counts, "Nothing reported" does not. */
  isOutdated?: boolean;
}

/** A checked number with its verdict; a tap searches it. */
export function NumberRow({ row, note, isOutdated = false }: Props) {
  const styles = useStyles();
  const { navigate } = useStack();
  const { display, e164, verdict } = row;
  const clear = isOutdated ? null : 'clear';
  return (
    <Pressable
      role="button"
      onPress={() => navigate('Search', { prefill: e164 })}
      style={({ pressed }) => pressed && styles.pressed}
    >
      <VerdictLine verdict={verdict.flagged ? 'flagged' : clear} count={verdict.count}>
        <Text style={styles.number}>{display}</Text>
        {note && <Text style={styles.note}>{note}</Text>}
      </VerdictLine>
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  pressed: { opacity: 0.6 },
  number: { ...typography.h3, lineHeight: 26, fontVariant: ['tabular-nums'], color: theme.textPrimary },
  note: { ...typography.small, lineHeight: 19, color: theme.textSecondary },
}));
