import { useT } from '#/i18n';
import { ActionButton } from '#/ui/parts/ActionButton';
import { CheckList } from '../../parts/CheckList';
import { FormPage } from '../../parts/FormPage';
import { StatusBadge } from '../../parts/StatusBadge';
import type { PageProps } from '../page';

export function PendingPage({ state, signup }: PageProps) {
  const t = useT();
  return (
    <FormPage
      isStatus
      top={<StatusBadge tone="warning" sign="⏳" />}
      // A later visit does not know the name any more, and the comma before it goes too.
      title={t('signupV2.thanks', { name: state.workingName.trim() }).replace(/[\s,]+$/, '')}
      text={t('signupV2.under_review_body')}
      actions={<ActionButton label={t('signupV2.sign_out')} tone="neutral" onPress={signup.leave} />}
    >
      <CheckList
        lines={[
          { mark: '✓', text: t('signupV2.email_confirmed') },
          { mark: '✓', text: t('signupV2.mobile_confirmed') },
          { mark: '✓', text: t('signupV2.passport_photo') },
          { mark: '✓', text: t('signupV2.face_check') },
          { mark: '◷', text: t('signupV2.review_by_team') },
        ]}
      />
    </FormPage>
  );
}
