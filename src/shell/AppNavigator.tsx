import { type ComponentType, useEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { type Gate, gateFor, UpdateBanner, useDisclaimer, useUpdate, useWelcomeCodes } from '#/gates';
import { useLanguagePicker } from '#/i18n';
import { MessagesHost } from '#/messenger';
import {
  navigationRef,
  onRouteChange,
  pageFacts,
  type RouteName,
  routeRequests,
  useMessagesTile,
  useScreenshotAllowance,
} from '#/navigation';
import { mark } from '#/platform/marks';
import { hideSplash } from '#/platform/splash';
import { useAlarmNeedsApp, useIsRaising } from '#/safety';
import { useReadingView } from '#/ui/frame';
import { LaunchSplash } from '#/ui/LaunchSplash';
import { AppLockScreen, useAppLock } from '#/ui/lock';
import { useLayersWait } from '#/ui/modal';
import { colors, useTheme } from '#/ui/theme';
import { MainStack } from './MainStack';
import { useNotificationRegistration } from './push/useNotificationRegistration';
import { usePresenceReporter } from './push/usePresenceReporter';
import { useRoutingFromOutside } from './routing/useRoutingFromOutside';
import { DisclaimerScreen, DobGateScreen, ForceUpdateScreen, LanguagePickerScreen } from './ScreenRegistry';
import { HomeTabBar } from './tabBar/HomeTabBar';
import { tabBarNavigation } from './tabBar/tabBarNavigation';
import { useSteadyUnderFinger } from './useSteadyUnderFinger';

const MIN_SPLASH_MS = 2000;

const GATE_SCREENS: Record<Gate, ComponentType> = {
  splash: LaunchSplash,
  update: ForceUpdateScreen,
  language: LanguagePickerScreen,
  disclaimer: DisclaimerScreen,
  lock: AppLockScreen,
  dateOfBirth: DobGateScreen,
};

const routeInFront = () =>
  navigationRef.isReady() ? (navigationRef.getCurrentRoute()?.name as RouteName | undefined) : undefined;

/** The page of an alarm, or of its outcome, is waiting to open. */
const isAlarmAwaited = () =>
  routeRequests
    .getKept()
    .some(({ route, isOutcome, signedOut }) => isOutcome || signedOut || route === 'AlarmCountdown');

export function AppNavigator() {
  const { theme } = useTheme();
  const { token, isLoading, dobRequired } = useAuth();
  const { forceUpdate } = useUpdate();
  const language = useLanguagePicker();
  const disclaimer = useDisclaimer();
  const lock = useAppLock();
  const hasSession = token !== null;
  const [hasSplashStood, setSplashStood] = useState(false);

  useEffect(() => {
    const timer = setTimeout(() => setSplashStood(true), MIN_SPLASH_MS);
    return () => clearTimeout(timer);
  }, []);

  const isStarting = isLoading || !disclaimer.hydrated || !language.hydrated || (hasSession && !lock.hydrated);
  useEffect(() => {
    if (!isStarting) mark('app-ready');
  }, [isStarting]);

  const inFront = useSyncExternalStore(onRouteChange, routeInFront);
  const isHelpAwaited = useSyncExternalStore(routeRequests.subscribe, isAlarmAwaited);
  const isRaising = useIsRaising();
  const isAlarmUnderWay =
    isHelpAwaited || isRaising || (inFront !== undefined && pageFacts(inFront).level === 'safety');
  const alarmNeedsApp = useAlarmNeedsApp(forceUpdate);
  // The session has ended, and with it the circle: the 999 card comes before the gates of a new sign-in.
  const isEmergency = !hasSession && isAlarmUnderWay;

  const messenger = useMessagesTile();
  const welcomeCodes = useWelcomeCodes();
  const { readingOverlayOpen } = useReadingView();
  const [route, setRoute] = useState<RouteName>();
  const [isStackReady, setStackReady] = useState(false);
  const facts = route && pageFacts(route);
  const welcomeKey = facts?.welcome;
  const isWelcomeUp = welcomeKey !== undefined && welcomeCodes.hydrated && !welcomeCodes.isAccepted(welcomeKey);
  const tab = messenger.visible ? 'messages' : facts?.tab;
  // The bar stays when the session ends, as long as its page is open: a hold then leads to the emergency number.
  const hasBar = !isWelcomeUp && (messenger.visible ? messenger.atRoot : tab !== undefined && !readingOverlayOpen);

  // A hold is finished first: a gate or the messenger would take away what the finger rests on.
  const { gate, activeTab, isMessengerVisible } = useSteadyUnderFinger({
    gate: gateFor({
      isLoading: isStarting || !hasSplashStood,
      hasSession,
      forceUpdate: forceUpdate && !isAlarmUnderWay && !alarmNeedsApp,
      languagePicked: language.picked || isEmergency,
      disclaimerAccepted: disclaimer.accepted || isEmergency,
      needsPinSetup: lock.needsPinSetup,
      isLocked: lock.isLocked,
      dobRequired,
    }),
    activeTab: hasBar ? tab : undefined,
    isMessengerVisible: messenger.visible,
  });
  const isMessengerShown = isMessengerVisible && gate === null;
  const isSplashOver = gate !== 'splash';
  const GateScreen = gate && GATE_SCREENS[gate];

  // An alert may have been open when the page of an alarm came up: it would take the first tap there.
  useLayersWait(gate === 'lock' || (isAlarmUnderWay && !isMessengerShown));
  useScreenshotAllowance(route, messenger.visible);
  useNotificationRegistration();
  usePresenceReporter();
  useRoutingFromOutside(gate !== null || !isStackReady ? 'nothing' : hasSession ? 'signedIn' : 'signedOut');

  useEffect(() => {
    if (isSplashOver) hideSplash();
  }, [isSplashOver]);

  // A gate takes the stack's place: the next stack starts from its first page.
  useEffect(() => {
    if (gate !== null) setStackReady(false);
  }, [gate]);

  return (
    <View style={[styles.window, { backgroundColor: theme.background }]}>
      <View style={styles.fill} pointerEvents={isMessengerShown ? 'none' : 'auto'} aria-hidden={isMessengerShown}>
        {GateScreen ? (
          <GateScreen />
        ) : (
          <View style={styles.fill} aria-hidden={lock.manualPinSetupRequested}>
            <MainStack
              initialRoute={hasSession ? 'Launcher' : 'Onboarding'}
              onReady={() => setStackReady(true)}
              onRoute={setRoute}
            />
          </View>
        )}
        {gate === null && lock.manualPinSetupRequested && (
          <View style={[StyleSheet.absoluteFill, { backgroundColor: colors.background }]}>
            <AppLockScreen />
          </View>
        )}
      </View>
      {messenger.hasOpened && (
        <View style={[StyleSheet.absoluteFill, !isMessengerShown && { display: 'none' }]}>
          <MessagesHost isInFront={isMessengerShown} />
        </View>
      )}
      {gate === null && activeTab && (
        <>
          <HomeTabBar active={activeTab} navigation={tabBarNavigation} />
          {!isMessengerShown && !lock.manualPinSetupRequested && <UpdateBanner />}
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({ window: { flex: 1 }, fill: { flex: 1 } });
