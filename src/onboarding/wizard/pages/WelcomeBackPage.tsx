import { useT } from '#/i18n';
import { ActionButton } from '#/ui/parts/ActionButton';
import { CheckList } from '../../parts/CheckList';
import { FormPage } from '../../parts/FormPage';
import type { PageProps } from '../page';

export function WelcomeBackPage({ state: { progress, busy }, signup }: PageProps) {
  const t = useT();
  const line = (isDone: unknown, text: string) => ({ mark: isDone ? '✓' : '○', text }) as const;
  return (
    <FormPage
      isStatus
      title={t('signupV2.welcome_back')}
      text={t('signupV2.carry_on_where')}
      actions={
        <>
          <ActionButton label={t('signupV2.carry_on')} busy={busy} onPress={signup.carryOn} />
          <ActionButton label={t('signupV2.start_again')} tone="neutral" onPress={signup.leave} />
        </>
      }
    >
      <CheckList
        lines={[
          line(progress.email_confirmed, t('signupV2.email_confirmed')),
          line(progress.phone_confirmed, t('signupV2.mobile_confirmed')),
          line(progress.evidence_ref, t('signupV2.passport_photo')),
          line(progress.liveness_ref, t('signupV2.face_check')),
          line(progress.terms_accepted, t('signupV2.the_rules')),
        ]}
      />
    </FormPage>
  );
}
