import { ScrollView } from 'react-native';
import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { FaqRow } from '#/ui/parts/FaqRow';
import { spacing } from '#/ui/theme';
import { OveloPage } from './OveloPage';
import { QUESTIONS } from './questions';

export function OveloFaqScreen() {
  const { goBack } = useStack();
  const t = useT();
  useSecureScreen(true);
  return (
    <OveloPage title={t('common.faqs')} onBack={goBack}>
      <ScrollView contentContainerStyle={{ gap: 10, padding: spacing.lg }}>
        {QUESTIONS.map((row) => (
          <FaqRow key={row.question} {...row} />
        ))}
      </ScrollView>
    </OveloPage>
  );
}
