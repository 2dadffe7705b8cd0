import { Text } from 'react-native';
import { useT } from '#/i18n';
import { Card } from '#/ui/kit';
import { ActionButton } from '#/ui/parts/ActionButton';
import { themedStyles, typography } from '#/ui/theme';
import { type CheckLine, CheckList } from '../../parts/CheckList';
import { FormPage } from '../../parts/FormPage';
import { StatusBadge } from '../../parts/StatusBadge';
import { SupportLine } from '../../parts/SupportLine';
import type { PageProps } from '../page';

export function NotApprovedPage({ state: { rejectReason, failedSteps }, signup }: PageProps) {
  const t = useT();
  const styles = useStyles();
  const redoPassport = failedSteps.includes('id_document');
  const redoFace = failedSteps.includes('liveness');
  const lines: CheckLine[] = [
    ...(redoPassport ? [{ mark: '✕', text: t('signupV2.passport_photo') } as const] : []),
    ...(redoFace ? [{ mark: '✕', text: t('signupV2.face_check') } as const] : []),
  ];
  return (
    <FormPage
      isStatus
      top={<StatusBadge tone="danger" sign="!" />}
      title={t('signupV2.not_approved_title')}
      text={rejectReason ?? t('signupV2.not_approved_generic')}
      actions={
        <>
          {redoPassport && <ActionButton label={t('signupV2.retake_passport')} onPress={signup.retakePassport} />}
          {redoFace && (
            <ActionButton
              label={t('signupV2.redo_face')}
              tone={redoPassport ? 'neutral' : 'accent'}
              onPress={signup.goToFace}
            />
          )}
          <ActionButton label={t('signupV2.sign_out')} tone="neutral" onPress={signup.leave} />
          <SupportLine />
        </>
      }
    >
      {lines.length > 0 ? (
        <CheckList lines={lines} />
      ) : (
        <Card>
          <Text style={styles.generic}>{t('signupV2.not_approved_generic')}</Text>
        </Card>
      )}
    </FormPage>
  );
}

const useStyles = themedStyles((theme) => ({
  generic: { ...typography.body, lineHeight: 22, color: theme.textMuted },
}));
