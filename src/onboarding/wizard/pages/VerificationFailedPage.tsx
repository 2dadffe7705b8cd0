import { Text } from 'react-native';
import { useT } from '#/i18n';
import { ActionButton } from '#/ui/parts/ActionButton';
import { SaidText } from '#/ui/reader';
import { themedStyles, typography } from '#/ui/theme';
import { FormPage } from '../../parts/FormPage';
import { StatusBadge } from '../../parts/StatusBadge';
import { verifyReasonCode, verifyReasonKey } from '../../verification/rules';
import type { PageProps } from '../page';
import { StepDots } from '../StepDots';

/** Shown in place of a code's page when the human verification before the request has failed. */
export function VerificationFailedPage({ state, signup }: PageProps) {
  const t = useT();
  const styles = useStyles();
  const code = verifyReasonCode(state.verifyReason);
  return (
    <FormPage
      isStatus
      steps={<StepDots current={state.step === 'mobileCode' ? 4 : 3} />}
      top={<StatusBadge tone="warning" sign="!" />}
      actions={<ActionButton label={t('signupV2.retry')} busy={state.busy} onPress={signup.retryVerify} />}
    >
      <SaidText style={styles.reason}>{t(verifyReasonKey(state.verifyReason))}</SaidText>
      {code && <Text style={styles.code}>{t('signupV2.verify_code', { code })}</Text>}
    </FormPage>
  );
}

const useStyles = themedStyles((theme) => ({
  reason: { ...typography.h3, lineHeight: 26, textAlign: 'center', color: theme.textPrimary },
  code: { ...typography.body, textAlign: 'center', color: theme.textSecondary },
}));
