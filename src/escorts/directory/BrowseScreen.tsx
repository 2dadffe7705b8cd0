import { type RouteProp, useIsFocused, useRoute } from '@react-navigation/native';
import { useRef, useState } from 'react';
import { View } from 'react-native';
import escortsIcon from '#/assets/images/escorts-icon-512.png';
import { config } from '#/base/config';
import { useT } from '#/i18n';
import { type RootParamList, useSecureScreen, useStack } from '#/navigation';
import { Website } from '#/platform/webPage';
import type { WebsiteHandle } from '#/platform/webPage.types';
import { ActionButton } from '#/ui/parts/ActionButton';
import { EmptyState } from '#/ui/parts/EmptyState';
import { SubAppPage } from '#/ui/parts/SubAppPage';
import { EscortsBottomNav } from '../EscortsBottomNav';

/** The directory's front page, or the page of one listing. `preview=pro` marks visits that are not counted. */
const directoryAddress = (profileId?: string): string =>
  `${config.escortsDirectoryUrl}${profileId ? `/p/${encodeURIComponent(profileId)}` : '/'}?preview=pro`;

/** The public directory as a visitor sees it. */
export function EscortsBrowseScreen() {
  const t = useT();
  const { goBack } = useStack();
  const isInFront = useIsFocused();
  const { profileId } = useRoute<RouteProp<RootParamList, 'EscortsBrowse'>>().params ?? {};
  const site = useRef<WebsiteHandle>(null);
  const url = directoryAddress(profileId);
  /** The address that could not be loaded. The page of a listing may fail while the front page works. */
  const [failedUrl, setFailedUrl] = useState<string | null>(null);
  useSecureScreen(true);

  function back() {
    if (!site.current?.goBack()) goBack();
  }

  return (
    <SubAppPage
      title={t('escortsNav.browse')}
      logo={escortsIcon}
      onBack={back}
      bar={<EscortsBottomNav active="EscortsBrowse" />}
    >
      {failedUrl === url ? (
        <EmptyState
          icon="globe-outline"
          title={t('escortsBrowse.the_directory_isnapost_live_yet')}
          text={t('escortsBrowse.the_public_site_appears_here')}
        >
          <ActionButton label={t('escortsBrowse.retry')} onPress={() => setFailedUrl(null)} />
        </EmptyState>
      ) : (
        <View style={{ flex: 1 }}>
          <Website ref={site} url={url} isPrivate takesBackButton={isInFront} onFail={() => setFailedUrl(url)} />
        </View>
      )}
    </SubAppPage>
  );
}
