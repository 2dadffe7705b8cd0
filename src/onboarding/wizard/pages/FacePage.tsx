import { useT } from '#/i18n';
import { CaptureTile } from '../../parts/CaptureTile';
import { FormPage } from '../../parts/FormPage';
import type { PageProps } from '../page';
import { StepDots } from '../StepDots';

export function FacePage({ signup }: PageProps) {
  const t = useT();
  return (
    <FormPage steps={<StepDots current={6} />} title={t('signupV2.face_title')} text={t('signupV2.face_sub')}>
      <CaptureTile icon="videocam-outline" label={t('signupV2.start_face')} onPress={signup.takeFace} />
    </FormPage>
  );
}
