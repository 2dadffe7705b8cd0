import { ScrollView } from 'react-native';
import logo from '#/assets/images/ovelo-icon-512.png';
import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { SubAppIntro } from '#/ui/parts/SubAppIntro';
import { OveloPage } from './OveloPage';

export function OveloAboutScreen() {
  const { goBack } = useStack();
  const t = useT();
  useSecureScreen(true);
  return (
    <OveloPage title={t('myOvelo.about_ovelo')} onBack={goBack}>
      <ScrollView>
        <SubAppIntro
          logo={logo}
          name={t('oveloAbout.ovelo')}
          subject={t('oveloAbout.stories')}
          tagline={t('oveloAbout.share_read_react')}
          paragraphs={[t('oveloAbout.ovelo_is_the_anonymous_confessions'), t('oveloAbout.every_story_is_read_by')]}
        />
      </ScrollView>
    </OveloPage>
  );
}
