import { useT } from '#/i18n';
import { ActionButton } from '#/ui/parts/ActionButton';
import { TextLink } from '#/ui/parts/TextLink';
import { CodeField } from '../../parts/CodeField';
import { FormPage } from '../../parts/FormPage';
import { SmallText } from '../../parts/SmallText';
import { faultOf, type PageProps } from '../page';
import { StepDots } from '../StepDots';

export function EmailCodePage({ state, signup }: PageProps) {
  const t = useT();
  const { busy, requestingCode, codeRequestFailed, signupToken } = state;
  // A later visit does not know the address any more.
  const email = state.email.trim();
  return (
    <FormPage
      steps={<StepDots current={3} />}
      title={t('signupV2.check_email')}
      text={email && !codeRequestFailed ? t('signupV2.sent_code_to', { email }) : undefined}
      actions={
        <>
          <SmallText>{t('signupV2.code_10_min')}</SmallText>
          <ActionButton label={t('signupV2.confirm')} busy={busy} onPress={signup.verifyEmail} />
          <TextLink
            label={t('signupV2.send_new_code')}
            busy={requestingCode && !busy}
            disabled={requestingCode}
            onPress={() => signupToken && signup.requestEmail(signupToken)}
          />
        </>
      }
    >
      <CodeField
        label={t('signupV2.code')}
        value={state.emailCode}
        onChange={(emailCode) => signup.answer({ emailCode })}
        onSubmit={signup.verifyEmail}
        fault={faultOf(state, 'emailCode')}
      />
    </FormPage>
  );
}
