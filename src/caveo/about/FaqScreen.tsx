import Ionicons from '@expo/vector-icons/Ionicons';
import { useState } from 'react';
import { Pressable, ScrollView, Text, View } from 'react-native';
import logo from '#/assets/images/logo.png';
import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import { openLink } from '#/platform/links';
import { radius, spacing, themedStyles, useTheme } from '#/ui/theme';
import { CaveoPage } from '../parts/CaveoPage';
import { QUESTIONS } from './questions';

export function FaqScreen() {
  const styles = useStyles();
  const { goBack } = useStack();
  const t = useT();
  return (
    <CaveoPage title={t('common.faqs')} logo={logo} onBack={goBack}>
      <ScrollView contentContainerStyle={styles.page}>
        {QUESTIONS.map((row) => (
          <FaqRow key={row.question} {...row} />
        ))}
        <Pressable role="button" onPress={() => void openLink('tel:999').catch(() => {})} style={styles.emergency}>
          <Text style={styles.emergencyLabel}>{t('faq.in_immediate_danger_call_999')}</Text>
        </Pressable>
      </ScrollView>
    </CaveoPage>
  );
}

function FaqRow({ question, answer }: { question: string; answer: string }) {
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
  page: { gap: 10, padding: spacing.lg },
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
  question: { flex: 1, fontSize: 16, lineHeight: 23, fontWeight: '600', color: theme.textPrimary },
  answer: { fontSize: 14, lineHeight: 22, color: theme.textMuted },
  emergency: { minHeight: 56, alignItems: 'center', justifyContent: 'center', marginTop: spacing.sm },
  emergencyLabel: { fontSize: 16, lineHeight: 24, fontWeight: '600', textAlign: 'center', color: theme.accent },
}));
