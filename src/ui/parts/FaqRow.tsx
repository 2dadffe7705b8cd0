import Ionicons from '@expo/vector-icons/Ionicons';
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { radius, spacing, themedStyles, typography, useTheme } from '#/ui/theme';

/** A question that opens on its answer. */
export function FaqRow({ question, answer }: { question: string; answer: string }) {
  const styles = useStyles();
  const { theme } = useTheme();
  const [isOpen, setOpen] = useState(false);
  return (
    <Pressable role="button" aria-expanded={isOpen} onPress={() => setOpen(!isOpen)} style={styles.row}>
      <View style={styles.head}>
        <Text style={styles.question}>{question}</Text>
        <Ionicons name={isOpen ? 'chevron-down' : 'chevron-forward'} size={18} color={theme.textMuted} />
      </View>
      {isOpen && <Text style={styles.answer}>{answer}</Text>}
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  row: {
    gap: 10,
    paddingHorizontal: spacing.md,
    paddingVertical: 14,
    borderWidth: 1,
    borderColor: theme.border,
    borderRadius: radius.md,
    backgroundColor: theme.surface,
  },
  head: { minHeight: 26, flexDirection: 'row', alignItems: 'center', gap: 12 },
  question: { flex: 1, ...typography.button, lineHeight: 24, color: theme.textPrimary },
  answer: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
}));
