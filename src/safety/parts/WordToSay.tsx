import { Text, View } from 'react-native';
import { spacing, themedStyles, typography } from '#/ui/theme';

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
  word: { ...typography.h1, color: theme.textPrimary },
  hint: { flexShrink: 1, ...typography.body, lineHeight: 22, color: theme.textSecondary },
}));
