import { ScrollView } from 'react-native';
import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { FaqList } from '#/ui/parts/FaqList';
import { spacing } from '#/ui/theme';
import { OveloPage } from './OveloPage';
import { QUESTIONS } from './questions';

export function OveloFaqScreen() {
  const { goBack } = useStack();
  const t = useT();
  useSecureScreen(true);
  return (
    <OveloPage title={t('common.faqs')} onBack={goBack}>
      <ScrollView
        contentContainerStyle={{ paddingHorizontal: spacing.lg, paddingTop: spacing.md, paddingBottom: spacing.lg }}
      >
        <FaqList questions={QUESTIONS} />
      </ScrollView>
    </OveloPage>
  );
}
