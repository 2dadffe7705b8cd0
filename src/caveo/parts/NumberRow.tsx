import { Pressable, Text, View } from 'react-native';
import { useStack } from '#/app';
import { themedStyles } from '#/ui/theme';
import type { ContactCheckRow } from '../lookup';
import { VerdictPill } from './VerdictPill';

/** A checked number with its verdict; a tap searches it. `note` says more about it. */
export function NumberRow({ row, note }: { row: ContactCheckRow; note?: string }) {
  const styles = useStyles();
  const { navigate } = useStack();
  const { display, e164, verdict } = row;
  return (
    <Pressable
      role="button"
      onPress={() => navigate('Search', { prefill: e164 })}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={styles.words}>
        <Text style={styles.number}>{display}</Text>
        {note && <Text style={styles.note}>{note}</Text>}
      </View>
      <VerdictPill isFlagged={verdict.flagged} count={verdict.count} />
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  row: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingVertical: 10,
    borderBottomWidth: 1,
    borderColor: theme.border,
  },
  pressed: { opacity: 0.6 },
  words: { flex: 1, gap: 2 },
  number: { fontSize: 17, lineHeight: 24, fontWeight: '600', fontVariant: ['tabular-nums'], color: theme.textPrimary },
  note: { fontSize: 13, lineHeight: 19, color: theme.textMuted },
}));
