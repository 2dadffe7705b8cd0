import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import { ScreenContainer } from '#/ui/frame';
import { ComingSoonScaffold } from './ComingSoonScaffold';
import { PlayroomsHero } from './PlayroomsHero';

export function PlayroomScreen() {
  const t = useT();
  const { goBack } = useStack();
  return (
    <ScreenContainer edges={['top']} homeBar style={{ paddingHorizontal: 0 }}>
      <ComingSoonScaffold
        logoIcon="key-outline"
        title="Playrooms"
        premise={t('comingSoon.playrooms.premise')}
        chips={[
          { icon: 'layers-outline', label: t('comingSoon.playrooms.chip1') },
          { icon: 'camera-outline', label: t('comingSoon.playrooms.chip2') },
          { icon: 'shield-checkmark-outline', label: t('comingSoon.playrooms.chip3') },
        ]}
        onBack={goBack}
      >
        <PlayroomsHero />
      </ComingSoonScaffold>
    </ScreenContainer>
  );
}
