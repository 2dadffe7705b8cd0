import { useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { useSecureScreen } from '#/navigation';
import { ScreenContainer } from '#/ui/frame';
import { Waiting } from '#/ui/parts/Waiting';
import { DetailsView } from './DetailsView';
import { MainView } from './MainView';
import { UsernameView } from './UsernameView';
import { usePhoto } from './usePhoto';
import { useProfile } from './useProfile';

type AccountView = 'main' | 'accountDetails' | 'username';

/** The account tab: one page with several views, which share what is known of the user. */
export function AccountScreen() {
  useSecureScreen(false);
  const { token } = useAuth();
  const profile = useProfile();
  const photo = usePhoto();
  const [view, setView] = useState<AccountView>('main');
  /** A save may be answered when the user is already in another view. */
  const leave = (left: AccountView) => () => setView((now) => (now === left ? 'main' : now));

  if (token && view === 'accountDetails') return <DetailsView profile={profile} onBack={leave('accountDetails')} />;
  if (token && view === 'username') return <UsernameView profile={profile} onBack={leave('username')} />;
  return (
    <ScreenContainer edges={['top']} homeBar style={{ paddingHorizontal: 0 }}>
      {token ? (
        <MainView
          profile={profile}
          photo={photo}
          openDetails={() => setView('accountDetails')}
          openUsername={() => setView('username')}
        />
      ) : (
        // The session has ended; the sign-in page follows when the sign-out is complete.
        <Waiting />
      )}
    </ScreenContainer>
  );
}
