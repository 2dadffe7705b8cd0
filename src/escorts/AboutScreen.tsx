import { ScrollView } from 'react-native';
import escortsIcon from '#/assets/images/escorts-icon-512.png';
import { useT } from '#/i18n';
import { useSecureScreen, useStack } from '#/navigation';
import { keyboardScroll } from '#/platform/scrolling';
import { SubAppIntro } from '#/ui/parts/SubAppIntro';
import { SubAppPage } from '#/ui/parts/SubAppPage';

export function EscortsAboutScreen() {
  const t = useT();
  const { goBack } = useStack();
  useSecureScreen(true);
  return (
    <SubAppPage title={t('escortsAbout.about_escorts')} logo={escortsIcon} onBack={goBack}>
      <ScrollView {...keyboardScroll} showsVerticalScrollIndicator={false}>
        <SubAppIntro
          logo={escortsIcon}
          name={t('escortsAbout.escorts').toUpperCase()}
          byline={t('escortsAbout.by_kestrava')}
          tagline={t('escortsAbout.list_yourself_get_discovered_stay')}
          paragraphs={[
            t('escortsAbout.escorts_lets_verified_professionals_list'),
            t('escortsAbout.you_are_already_verified_as'),
          ]}
        />
      </ScrollView>
    </SubAppPage>
  );
}
