import icon from '#/assets/images/arrangements-icon-512.png';
import { config } from '#/base/config';
import { useT } from '#/i18n';
import { ArrangementsHero } from './ArrangementsHero';
import { ComingSoonScaffold } from './ComingSoonScaffold';
import { WelcomedPage } from './WelcomedPage';

export function ArrangementsScreen() {
  const t = useT();
  return (
    <WelcomedPage moduleKey="arrangements">
      <ComingSoonScaffold
        logo={icon}
        title="Arrangements"
        premise={t('comingSoon.arrangements.premise')}
        chips={[
          { icon: 'options-outline', label: t('comingSoon.arrangements.chip1') },
          { icon: 'shield-checkmark-outline', label: t('comingSoon.arrangements.chip2') },
          { icon: 'search-outline', label: t('comingSoon.arrangements.chip3') },
        ]}
        websiteUrl={config.arrangementsUrl}
        copyGap={8}
      >
        <ArrangementsHero />
      </ComingSoonScaffold>
    </WelcomedPage>
  );
}
