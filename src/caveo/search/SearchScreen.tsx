import { type RouteProp, useRoute } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { ScrollView } from 'react-native';
import logo from '#/assets/images/logo.png';
import { useMaintenanceGate, useWelcomeCodes, WELCOME_CODES, WelcomeGate } from '#/gates';
import { useT } from '#/i18n';
import { type RootParamList, useSecureScreen } from '#/navigation';
import { phoneHistoryAvailable } from '#/platform/native/phoneHistory';
import { spacing } from '#/ui/theme';
import { CheckCard } from '../numberCheck/CheckCard';
import { useCheckCard } from '../numberCheck/useCheckCard';
import { CaveoPage } from '../parts/CaveoPage';
import { MainView } from './MainView';
import { ResultView } from './ResultView';
import { useSearch } from './useSearch';

/** Caveo's start page: search by number, user name or e-mail address. */
export function SearchScreen() {
  const { params } = useRoute<RouteProp<RootParamList, 'Search'>>();
  const search = useSearch(params);
  const welcome = useWelcomeCodes();
  const t = useT();
  const check = useCheckCard();
  const scroll = useRef<ScrollView>(null);
  const { answer, isBusy, error } = search;
  useSecureScreen(false);
  useMaintenanceGate('caveo');

  // A search that begins far below, in the history, is told of at the top.
  useEffect(() => {
    if (!answer && (isBusy || error)) scroll.current?.scrollTo({ y: 0 });
  }, [answer, isBusy, error]);

  if (welcome.hydrated && !welcome.isAccepted('caveo')) {
    const { icon } = WELCOME_CODES.caveo;
    return <WelcomeGate moduleKey="caveo" icon={icon} logo={logo} onAccept={() => welcome.accept('caveo')} />;
  }

  return (
    <CaveoPage tab="Search" title={t('caveoNav.search')} logo={logo}>
      <ScrollView
        ref={scroll}
        // Each answer begins at its top.
        key={answer ? `${answer.type} ${answer.searched}` : 'main'}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        contentContainerStyle={{ gap: spacing.md, padding: spacing.lg, paddingTop: answer ? 0 : spacing.md }}
      >
        {answer ? (
          <ResultView answer={answer} onBack={search.goBack} />
        ) : (
          <MainView search={search}>{phoneHistoryAvailable && <CheckCard {...check} />}</MainView>
        )}
      </ScrollView>
    </CaveoPage>
  );
}
