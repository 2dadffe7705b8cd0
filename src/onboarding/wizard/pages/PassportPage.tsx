import { useT } from '#/i18n';
import { ActionButton } from '#/ui/parts/ActionButton';
import { TextLink } from '#/ui/parts/TextLink';
import { CaptureTile } from '../../parts/CaptureTile';
import { FormPage } from '../../parts/FormPage';
import type { PageProps } from '../page';
import { StepDots } from '../StepDots';

export function PassportPage({ state: { passportPhoto }, signup }: PageProps) {
  const t = useT();
  return (
    <FormPage
      steps={<StepDots current={5} />}
      title={t('signupV2.passport_title')}
      text={t('signupV2.passport_sub')}
      actions={
        <>
          {passportPhoto && <TextLink label={t('signupV2.retake')} onPress={signup.takePassport} />}
          <ActionButton label={t('signupV2.continue')} disabled={!passportPhoto} onPress={signup.goToFace} />
        </>
      }
    >
      <CaptureTile
        isPassport
        icon="camera-outline"
        label={t('signupV2.take_photo')}
        photo={passportPhoto?.uri}
        onPress={signup.takePassport}
      />
    </FormPage>
  );
}
