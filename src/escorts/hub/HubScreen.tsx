import { type RouteProp, useRoute } from '@react-navigation/native';
import { useEffect, useRef } from 'react';
import { type ScrollView, View } from 'react-native';
import { useMaintenanceGate, useWelcomeCodes, WELCOME_CODES, WelcomeGate } from '#/gates';
import { type TextKey, useT } from '#/i18n';
import { type RootParamList, type RouteName, useSecureScreen, useStack } from '#/navigation';
import { type IconName, ScreenContainer } from '#/ui/frame';
import { useLoaded, useReturnToApp } from '#/ui/loading';
import { RowCard, SettingsRow } from '#/ui/settings';
import { EscortsBottomNav } from '../EscortsBottomNav';
import { Label, ListingScreen } from '../kit';
import { Introduction, StartButton } from './Introduction';
import { ListingCard } from './ListingCard';
import { loadOverview, type Overview } from './overview';
import { PublishCard } from './PublishCard';

const PAGES = [
  { icon: 'person-outline', label: 'escortsListing.about_title', route: 'EscortsAboutYou' },
  { icon: 'location-outline', label: 'escortsListing.district_title', route: 'EscortsDistrict' },
  { icon: 'pricetag-outline', label: 'escortsListing.offer_title', route: 'EscortsOffer' },
  { icon: 'images-outline', label: 'escortsListing.photos_title', route: 'EscortsMedia' },
  { icon: 'cash-outline', label: 'escortsListing.rates_title', route: 'EscortsRates' },
  { icon: 'radio-button-on-outline', label: 'escortsListing.live_title', route: 'EscortsAvailability' },
  { icon: 'pause-circle-outline', label: 'escortsListing.pause_title', route: 'EscortsPause' },
  { icon: 'stats-chart-outline', label: 'escortsListing.counts_title', route: 'EscortsCounts' },
  { icon: 'chatbubble-ellipses-outline', label: 'escortsListing.contact_title', route: 'EscortsContact' },
] as const satisfies readonly { icon: IconName; label: TextKey; route: RouteName }[];

/** The wait before the page scrolls to the publish card, so that its layout is complete. */
const SETTLE_MS = 350;

/** The provider's listing with the ways to its editors, or an introduction for a member without one. */
export function EscortsScreen() {
  const t = useT();
  const { navigation } = useStack();
  const welcome = useWelcomeCodes();
  const { focusPublish = false } = useRoute<RouteProp<RootParamList, 'Escorts'>>().params ?? {};
  const { value: overview, error, isFirstLoad, reload, put } = useLoaded(loadOverview);
  const page = useRef<ScrollView>(null);
  const cardTop = useRef(0);
  useSecureScreen(true);
  useMaintenanceGate('escorts');
  // A review may have ended meanwhile.
  useReturnToApp(reload);

  const isWelcomed = welcome.isAccepted('escorts');
  const hasCard = !!overview?.listing && !error && isWelcomed;
  useEffect(() => {
    if (!focusPublish || !hasCard) return;
    const timer = setTimeout(() => {
      page.current?.scrollTo({ y: Math.max(0, cardTop.current - 20), animated: true });
      navigation.setParams({ focusPublish: false });
    }, SETTLE_MS);
    return () => clearTimeout(timer);
  }, [focusPublish, hasCard, navigation]);

  if (!welcome.hydrated) return <ScreenContainer>{null}</ScreenContainer>;
  if (!isWelcomed) {
    const { icon, logo } = WELCOME_CODES.escorts;
    return <WelcomeGate moduleKey="escorts" icon={icon} logo={logo} onAccept={() => welcome.accept('escorts')} />;
  }

  return (
    <ListingScreen
      title={t('escortsNav.profile')}
      loading={isFirstLoad}
      error={error}
      onRetry={reload}
      scrollRef={page}
      footer={overview && !overview.listing && <StartButton />}
      bar={<EscortsBottomNav active="Escorts" />}
    >
      {overview?.listing ? (
        <>
          <Sections overview={overview} />
          <View
            onLayout={({ nativeEvent }) => {
              cardTop.current = nativeEvent.layout.y;
            }}
          >
            <PublishCard overview={overview} put={put} />
          </View>
        </>
      ) : (
        <Introduction />
      )}
    </ListingScreen>
  );
}

function Sections({ overview }: { overview: Overview }) {
  const t = useT();
  const { navigate } = useStack();
  return (
    <>
      <ListingCard overview={overview} />
      <Label>{t('escortsListing.edit_your_listing')}</Label>
      <RowCard>
        {PAGES.map(({ icon, label, route }) => (
          <SettingsRow key={route} icon={icon} label={t(label)} onPress={() => navigate(route)} />
        ))}
      </RowCard>
    </>
  );
}
