import { Text, View } from 'react-native';
import { spacing, themedStyles } from '#/ui/theme';

/** A word to say to the emergency operator, and what it is for. */
export function WordToSay({ word, hint }: { word: string; hint: string }) {
  const styles = useStyles();
  return (
    <View style={styles.row}>
      <Text style={styles.word}>{word}</Text>
      <Text style={styles.hint}>{hint}</Text>
    </View>
  );
}

const useStyles = themedStyles((theme) => ({
  row: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    justifyContent: 'space-between',
    columnGap: spacing.md,
    minHeight: 52,
    paddingVertical: spacing.sm,
    borderBottomWidth: 1,
    borderColor: theme.border,
  },
  word: { fontSize: 26, fontWeight: '700', color: theme.textPrimary },
  hint: { flexShrink: 1, fontSize: 15, lineHeight: 21, color: theme.textSecondary },
}));
