import icon from '#/assets/images/creator-icon-512.png';
import { config } from '#/base/config';
import { useT } from '#/i18n';
import { ComingSoonScaffold } from './ComingSoonScaffold';
import { CreatorHero } from './CreatorHero';
import { WelcomedPage } from './WelcomedPage';

export function CreatorScreen() {
  const t = useT();
  return (
    <WelcomedPage moduleKey="creator">
      <ComingSoonScaffold
        logo={icon}
        title="Creator"
        premise={t('comingSoon.creator.premise')}
        chips={[
          { icon: 'card-outline', label: t('comingSoon.creator.chip1') },
          { icon: 'person-outline', label: t('comingSoon.creator.chip2') },
          { icon: 'shield-checkmark-outline', label: t('comingSoon.creator.chip3') },
        ]}
        websiteUrl={`${config.creatorUrl}#/login`}
      >
        <CreatorHero />
      </ComingSoonScaffold>
    </WelcomedPage>
  );
}
