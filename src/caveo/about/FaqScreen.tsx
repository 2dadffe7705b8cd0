/*
 * Lists the fixed entries of QUESTIONS and ends with a button that passes a tel: address for 999
 * to openAddress. The title and the button's label go through t, while the questions are constants
 * in English.
 */
import { Pressable, ScrollView, Text } from 'react-native';
import logo from '#/assets/images/logo.png';
import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import { openAddress } from '#/ui/links';
import { FaqList } from '#/ui/parts/FaqList';
import { spacing, themedStyles, typography } from '#/ui/theme';
import { CaveoPage } from '../parts/CaveoPage';
import { QUESTIONS } from './questions';

export function FaqScreen() {
  const styles = useStyles();
  const { goBack } = useStack();
  const t = useT();
  return (
    <CaveoPage title={t('common.faqs')} logo={logo} onBack={goBack}>
      <ScrollView contentContainerStyle={styles.page}>
        <FaqList questions={QUESTIONS} />
        <Pressable role="button" onPress={() => openAddress('tel:999')} style={styles.emergency}>
          <Text style={styles.emergencyLabel}>{t('faq.in_immediate_danger_call_999')}</Text>
        </Pressable>
      </ScrollView>
    </CaveoPage>
  );
}

/**
 * The emergency button has a least height of 56, not a fixed one, so a long translation or
 * enlarged text can wrap and make it taller.
 */
const useStyles = themedStyles((theme) => ({
  page: { gap: 10, paddingHorizontal: spacing.lg, paddingTop: spacing.md, paddingBottom: spacing.lg },
  emergency: { minHeight: 56, alignItems: 'center', justifyContent: 'center', marginTop: spacing.sm },
  emergencyLabel: { ...typography.button, lineHeight: 24, textAlign: 'center', color: theme.accent },
}));
