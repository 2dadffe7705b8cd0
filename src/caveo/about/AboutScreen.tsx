/*
 * Shows an introduction to Caveo in a scrolling page, with the logo and one paragraph; the texts
 * are looked up through t, and the back button returns to the previous screen.
 */
import { ScrollView } from 'react-native';
import logo from '#/assets/images/logo.png';
import { useT } from '#/i18n';
import { useStack } from '#/navigation';
import { SubAppIntro } from '#/ui/parts/SubAppIntro';
import { CaveoPage } from '../parts/CaveoPage';

export function AboutScreen() {
  const { goBack } = useStack();
  const t = useT();
  return (
    <CaveoPage title={t('profile.about_caveo')} logo={logo} onBack={goBack}>
      <ScrollView>
        <SubAppIntro
          logo={logo}
          name={t('about.caveo')}
          subject={t('about.reports')}
          tagline={t('about.report_share_protect')}
          paragraphs={[t('about.the_safety_app_for_verified')]}
        />
      </ScrollView>
    </CaveoPage>
  );
}
