import { DarkTheme, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { type ComponentType, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { useLanguagePicker } from '#/i18n';
import { MessagesHost } from '#/messenger';
import { hideSplash } from '#/platform/splash';
import { LaunchSplash } from '#/ui/LaunchSplash';
import { AppLockScreen, useAppLock } from '#/ui/lock';
import { useTheme } from '#/ui/theme';
import { useDisclaimer } from './gates/DisclaimerProvider';
import { type Gate, gateFor } from './gates/gate';
import { UpdateBanner } from './gates/UpdateBanner';
import { useUpdate } from './gates/UpdateProvider';
import { useMessagesTile } from './messenger/MessagesTileProvider';
import { navigationRef, replaceRoot } from './navigation';
import { useNotificationRegistration } from './push/useNotificationRegistration';
import { usePresenceReporter } from './push/usePresenceReporter';
import { useReadingView } from './readingView';
import { ROUTE_NAMES, type RouteName } from './routeNames';
import type { RootParamList } from './routeParams';
import { ROUTE_SCREENS } from './routeScreens';
import { DisclaimerScreen, DobGateScreen, ForceUpdateScreen, LanguagePickerScreen } from './ScreenRegistry';
import { useScreenshotAllowance } from './screenshots/useScreenshots';
import { HomeTabBar } from './tabBar/HomeTabBar';
import { tabBarNavigation } from './tabBar/tabBarNavigation';
import { ROUTE_TAB } from './tabBar/tabs';

const MIN_SPLASH_MS = 2000;

const GATE_SCREENS: Record<Gate, ComponentType> = {
  splash: LaunchSplash,
  update: ForceUpdateScreen,
  language: LanguagePickerScreen,
  disclaimer: DisclaimerScreen,
  lock: AppLockScreen,
  dateOfBirth: DobGateScreen,
};

const Stack = createNativeStackNavigator<RootParamList>();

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

  const gate = gateFor({
    isLoading:
      isLoading || !hasSplashStood || !disclaimer.hydrated || !language.hydrated || (hasSession && !lock.hydrated),
    hasSession,
    forceUpdate,
    languagePicked: language.picked,
    disclaimerAccepted: disclaimer.accepted,
    needsPinSetup: lock.needsPinSetup,
    isLocked: lock.isLocked,
    dobRequired,
  });
  const messenger = useMessagesTile();
  const { readingOverlayOpen } = useReadingView();
  const [route, setRoute] = useState<RouteName>();
  const noteRoute = () => setRoute(navigationRef.getCurrentRoute()?.name as RouteName | undefined);
  useScreenshotAllowance(route, messenger.visible);
  useNotificationRegistration();
  usePresenceReporter();

  const isMessengerShown = messenger.visible && gate === null;
  const activeTab = messenger.visible ? 'messages' : route && ROUTE_TAB[route];
  const hasBar = gate === null && hasSession && (messenger.visible ? messenger.atRoot : !readingOverlayOpen);
  const isReady = gate !== 'splash';
  const GateScreen = gate && GATE_SCREENS[gate];

  useEffect(() => {
    if (isReady) hideSplash();
  }, [isReady]);

  // Without a gate in between, nothing builds the stack anew when a session begins or ends.
  useEffect(() => {
    if (gate === null) replaceRoot(hasSession ? 'Launcher' : 'Onboarding');
  }, [gate, hasSession]);

  return (
    <View style={[styles.window, { backgroundColor: theme.background }]}>
      {GateScreen ? (
        <GateScreen />
      ) : (
        <NavigationContainer
          ref={navigationRef}
          onReady={noteRoute}
          onStateChange={noteRoute}
          documentTitle={{ formatter: () => 'Kestrava' }}
          theme={{
            ...DarkTheme,
            colors: {
              ...DarkTheme.colors,
              primary: theme.accent,
              background: theme.background,
              card: theme.background,
              text: theme.textPrimary,
              border: theme.border,
            },
          }}
        >
          <Stack.Navigator
            initialRouteName={hasSession ? 'Launcher' : 'Onboarding'}
            screenOptions={{ headerShown: false, contentStyle: { backgroundColor: theme.background } }}
          >
            {ROUTE_NAMES.map((name) => (
              <Stack.Screen key={name} name={name} component={ROUTE_SCREENS[name]} />
            ))}
          </Stack.Navigator>
        </NavigationContainer>
      )}
      {gate === null && lock.manualPinSetupRequested && (
        <View style={StyleSheet.absoluteFill}>
          <AppLockScreen />
        </View>
      )}
      {messenger.hasOpened && (
        <View style={[StyleSheet.absoluteFill, !isMessengerShown && { display: 'none' }]}>
          <MessagesHost />
        </View>
      )}
      {hasBar && activeTab && <HomeTabBar active={activeTab} navigation={tabBarNavigation} />}
      {gate === null && <UpdateBanner />}
    </View>
  );
}

const styles = StyleSheet.create({ window: { flex: 1 } });
