import { useT } from '#/i18n';
import { AppButton } from '#/ui/kit';
import { FormPage } from '../../parts/FormPage';
import { verifyReasonCode, verifyReasonKey } from '../../verification/rules';
import type { PageProps } from '../page';
import { StepDots } from '../StepDots';

/** Stands in the place of a code's page while nobody could tell that a person is asking for the code. */
export function VerificationFailedPage({ state, signup }: PageProps) {
  const t = useT();
  const code = verifyReasonCode(state.verifyReason);
  return (
    <FormPage
      top={<StepDots current={state.step === 'mobileCode' ? 4 : 3} />}
      title={t(verifyReasonKey(state.verifyReason))}
      text={code ? t('signupV2.verify_code', { code }) : undefined}
      actions={<AppButton label={t('signupV2.retry')} loading={state.busy} onPress={signup.retryVerify} />}
    />
  );
}
