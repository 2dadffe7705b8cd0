import Ionicons from '@expo/vector-icons/Ionicons';
import { useState } from 'react';
import { Pressable, Text, View } from 'react-native';
import { RowCard } from '#/ui/settings';
import { spacing, themedStyles, typography, useTheme } from '#/ui/theme';

interface Faq {
  question: string;
  answer: string;
}

/** Questions, each of which opens on its answer. */
export const FaqList = ({ questions }: { questions: readonly Faq[] }) => (
  <RowCard>
    {questions.map((row) => (
      <FaqRow key={row.question} {...row} />
    ))}
  </RowCard>
);

function FaqRow({ question, answer }: Faq) {
  const styles = useStyles();
  const { theme } = useTheme();
  const [isOpen, setOpen] = useState(false);
  return (
    <Pressable
      role="button"
      aria-expanded={isOpen}
      onPress={() => setOpen(!isOpen)}
      style={({ pressed }) => [styles.row, pressed && styles.pressed]}
    >
      <View style={styles.head}>
        <Text style={styles.question}>{question}</Text>
        <Ionicons name={isOpen ? 'chevron-up' : 'chevron-down'} size={18} color={theme.textSecondary} />
      </View>
      {isOpen && <Text style={styles.answer}>{answer}</Text>}
    </Pressable>
  );
}

const useStyles = themedStyles((theme) => ({
  row: { gap: 10, paddingHorizontal: spacing.md, paddingVertical: 14 },
  pressed: { opacity: 0.7 },
  head: { minHeight: 26, flexDirection: 'row', alignItems: 'center', gap: 12 },
  question: { flex: 1, ...typography.bodyBold, lineHeight: 22, color: theme.textPrimary },
  answer: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
}));
