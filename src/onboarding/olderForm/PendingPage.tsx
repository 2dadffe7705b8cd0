import Ionicons from '@expo/vector-icons/Ionicons';
import { Text, View } from 'react-native';
import { useT } from '#/i18n';
import { ProgressDots } from '#/ui/parts/ProgressDots';
import { themedStyles, typography, useTheme } from '#/ui/theme';
import { FormPage } from '../parts/FormPage';
import { Lockup } from '../parts/Lockup';
import { SupportLine } from '../parts/SupportLine';

export function PendingPage() {
  const t = useT();
  const styles = useStyles();
  const { theme } = useTheme();
  const steps = [
    [t('onboarding.application_received'), t('onboarding.step_details_with_team')],
    [t('onboarding.id_verification_check'), t('onboarding.step_verify_id_genuine')],
    [t('onboarding.youre_in'), t('onboarding.step_email_once_approved')],
  ];
  return (
    <FormPage
      isStatus
      top={
        <>
          <Lockup size={96} />
          <ProgressDots total={4} current={4} />
          <View style={styles.badge}>
            <Ionicons name="time-outline" size={36} color={theme.warning} />
          </View>
        </>
      }
      title={t('onboarding.application_submitted')}
      text={t('onboarding.youre_on_the_list_well')}
      actions={<SupportLine />}
    >
      {steps.map(([title, text], index) => (
        <View key={title} style={styles.step}>
          <View style={styles.number}>
            <Text style={styles.figure}>{index + 1}</Text>
          </View>
          <View style={styles.words}>
            <Text style={styles.title}>{title}</Text>
            <Text style={styles.text}>{text}</Text>
          </View>
        </View>
      ))}
    </FormPage>
  );
}

const useStyles = themedStyles((theme) => ({
  badge: {
    width: 72,
    height: 72,
    borderRadius: 36,
    alignSelf: 'center',
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 2,
    borderColor: theme.warning,
  },
  step: { flexDirection: 'row', gap: 14 },
  number: {
    width: 28,
    height: 28,
    borderRadius: 14,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: theme.accent,
  },
  figure: { ...typography.body, fontWeight: '700', color: theme.white },
  words: { flex: 1, gap: 2 },
  title: { ...typography.bodyBold, color: theme.textPrimary },
  text: { ...typography.body, lineHeight: 22, color: theme.textSecondary },
}));
