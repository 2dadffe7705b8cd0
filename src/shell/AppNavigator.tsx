import { type ComponentType, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { type Gate, gateFor, UpdateBanner, useDisclaimer, useUpdate, useWelcomeCodes } from '#/gates';
import { useLanguagePicker } from '#/i18n';
import { MessagesHost } from '#/messenger';
import { pageFacts, type RouteName, useMessagesTile, useScreenshotAllowance } from '#/navigation';
import { mark } from '#/platform/marks';
import { hideSplash } from '#/platform/splash';
import { useReadingView } from '#/ui/frame';
import { LaunchSplash } from '#/ui/LaunchSplash';
import { AppLockScreen, useAppLock } from '#/ui/lock';
import { colors, useTheme } from '#/ui/theme';
import { MainStack } from './MainStack';
import { useNotificationRegistration } from './push/useNotificationRegistration';
import { usePresenceReporter } from './push/usePresenceReporter';
import { useRoutingFromOutside } from './routing/useRoutingFromOutside';
import { DisclaimerScreen, DobGateScreen, ForceUpdateScreen, LanguagePickerScreen } from './ScreenRegistry';
import { HomeTabBar } from './tabBar/HomeTabBar';
import { tabBarNavigation } from './tabBar/tabBarNavigation';

const MIN_SPLASH_MS = 2000;

const GATE_SCREENS: Record<Gate, ComponentType> = {
  splash: LaunchSplash,
  update: ForceUpdateScreen,
  language: LanguagePickerScreen,
  disclaimer: DisclaimerScreen,
  lock: AppLockScreen,
  dateOfBirth: DobGateScreen,
};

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

  const gate = gateFor({
    isLoading: isStarting || !hasSplashStood,
    hasSession,
    forceUpdate,
    languagePicked: language.picked,
    disclaimerAccepted: disclaimer.accepted,
    needsPinSetup: lock.needsPinSetup,
    isLocked: lock.isLocked,
    dobRequired,
  });
  const messenger = useMessagesTile();
  const welcomeCodes = useWelcomeCodes();
  const { readingOverlayOpen } = useReadingView();
  const [route, setRoute] = useState<RouteName>();
  const [isStackReady, setStackReady] = useState(false);

  const isMessengerShown = messenger.visible && gate === null;
  const facts = route && pageFacts(route);
  const activeTab = messenger.visible ? 'messages' : facts?.tab;
  const welcomeKey = facts?.welcome;
  const isWelcomeUp = welcomeKey !== undefined && welcomeCodes.hydrated && !welcomeCodes.isAccepted(welcomeKey);
  const hasBar =
    gate === null &&
    hasSession &&
    !isWelcomeUp &&
    (messenger.visible ? messenger.atRoot : activeTab !== undefined && !readingOverlayOpen);
  const isSplashOver = gate !== 'splash';
  const GateScreen = gate && GATE_SCREENS[gate];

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
      {hasBar && activeTab && <HomeTabBar active={activeTab} navigation={tabBarNavigation} />}
      {gate === null && <UpdateBanner route={messenger.visible ? undefined : route} barVisible={hasBar} />}
    </View>
  );
}

const styles = StyleSheet.create({ window: { flex: 1 }, fill: { flex: 1 } });
