import { type RouteProp, useRoute } from '@react-navigation/native';
import { useState } from 'react';
import { ScrollView } from 'react-native';
import {
  type RootParamList,
  useMaintenanceGate,
  useSecureScreen,
  useWelcomeCodes,
  WELCOME_CODES,
  WelcomeGate,
} from '#/app';
import logo from '#/assets/images/logo.png';
import { useT } from '#/i18n';
import { spacing } from '#/ui/theme';
import { CheckCard } from '../check/CheckCard';
import { CaveoPage } from '../parts/CaveoPage';
import { MainView } from './MainView';
import { ResultView } from './ResultView';
import { useSearch } from './useSearch';

/** Who is at the door? The first page of Caveo. */
export function SearchScreen() {
  const { params } = useRoute<RouteProp<RootParamList, 'Search'>>();
  const search = useSearch(params);
  const welcome = useWelcomeCodes();
  const t = useT();
  const [hasKeyboard, setKeyboard] = useState(!params?.prefill);
  useSecureScreen(false);
  useMaintenanceGate('caveo');

  if (welcome.hydrated && !welcome.isAccepted('caveo')) {
    const { icon } = WELCOME_CODES.caveo;
    return <WelcomeGate moduleKey="caveo" icon={icon} logo={logo} onAccept={() => welcome.accept('caveo')} />;
  }

  const { answer } = search;
  return (
    <CaveoPage tab="Search" title={t('caveoNav.search')} logo={logo}>
      <ScrollView
        // Each answer begins at its top.
        key={answer ? `${answer.type} ${answer.searched}` : 'main'}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        contentContainerStyle={{ gap: spacing.md, padding: spacing.lg, paddingTop: answer ? spacing.sm : spacing.lg }}
      >
        {answer ? (
          <ResultView
            answer={answer}
            onBack={() => {
              setKeyboard(false);
              search.goBack();
            }}
          />
        ) : (
          <MainView search={search} autoFocus={hasKeyboard}>
            <CheckCard />
          </MainView>
        )}
      </ScrollView>
    </CaveoPage>
  );
}
