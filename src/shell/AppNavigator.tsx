import { type ComponentType, useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAuth } from '#/api/AuthProvider';
import { type Gate, UpdateBanner, useDisclaimer, useWelcomeCodes } from '#/gates';
import { useLanguagePicker } from '#/i18n';
import { MessagesHost } from '#/messenger';
import { order, pageFacts, type RouteName, useMessagesTile, useScreenshotAllowance } from '#/navigation';
import { mark } from '#/platform/marks';
import { hideSplash } from '#/platform/splash';
import { watchTouches } from '#/platform/touch';
import { useReadingView } from '#/ui/frame';
import { LaunchSplash } from '#/ui/LaunchSplash';
import { AppLockScreen, useAppLock } from '#/ui/lock';
import { useLayersWait } from '#/ui/modal';
import { Covered, InSight } from '#/ui/reader';
import { colors, NightColors, useTheme } from '#/ui/theme';
import { CallLine } from './CallLine';
import { DeafSecond } from './DeafSecond';
import { ForcedUpdate } from './ForcedUpdate';
import { MainStack } from './MainStack';
import { alarmNotice } from './push/alarmNotice';
import { useNotificationRegistration } from './push/useNotificationRegistration';
import { usePresenceReporter } from './push/usePresenceReporter';
import { ROUTE_SCREENS } from './routeScreens';
import { useRoutingFromOutside } from './routing/useRoutingFromOutside';
import { DisclaimerScreen, DobGateScreen, LanguagePickerScreen } from './ScreenRegistry';
import { HomeTabBar } from './tabBar/HomeTabBar';
import { tabBarNavigation } from './tabBar/tabBarNavigation';
import { useHiddenBar } from './tabBar/useHiddenBar';
import { useGate } from './useGate';
import { useSteadyUnderFinger } from './useSteadyUnderFinger';

const MIN_SPLASH_MS = 2000;

const touches = watchTouches({ onDown: alarmNotice.touch, onMove() {}, onUp() {} });

/** Each is loaded when it is first shown. */
const GATE_SCREENS: Record<Gate, () => ComponentType> = {
  splash: () => LaunchSplash,
  update: () => ForcedUpdate,
  language: () => LanguagePickerScreen,
  disclaimer: () => DisclaimerScreen,
  lock: () => AppLockScreen,
  dateOfBirth: () => DobGateScreen,
};

/** Modules run when they are first used. Used here, those of the first page run while the splash stands, not after it. */
const loadFirstPage = () => [MainStack, ROUTE_SCREENS, HomeTabBar];

/** Where others have the tab bar, the page of an alarm or a check-in has what raises one, or nothing. */
const hasRaisingFoot = (route?: RouteName) =>
  route !== undefined && route !== 'NineNineNine' && pageFacts(route).weight !== undefined;

export function AppNavigator() {
  const { theme } = useTheme();
  const { token, isLoading } = useAuth();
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
    if (isStarting) return;
    mark('app-ready');
    loadFirstPage();
  }, [isStarting]);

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
  const hasBar = !isWelcomeUp && (messenger.visible ? messenger.hasBar : tab !== undefined && !readingOverlayOpen);

  // A hold is finished first: a gate or the messenger would take away what the finger rests on.
  const gate = useGate(isStarting || !hasSplashStood);
  const activeTab = useSteadyUnderFinger(hasBar ? tab : undefined);
  const isMessengerVisible = useSteadyUnderFinger(messenger.visible);
  const isMessengerShown = isMessengerVisible && gate === null;
  const isCallHidden = useSteadyUnderFinger(messenger.callPhase === 'taken' && !isMessengerShown);
  const insets = useSafeAreaInsets();
  const [bannerRoom, setBannerRoom] = useState(0);
  const hiddenBar = useHiddenBar(gate === 'update');
  const isSplashOver = gate !== 'splash';
  const GateScreen = gate && GATE_SCREENS[gate]();

  const { manualPinSetupRequested: isPinShown, cancelManualPinSetup } = lock;
  useLayoutEffect(() => order.tell({ pin: isPinShown }), [isPinShown]);
  useEffect(() => {
    if (isPinShown) return order.onUncover(cancelManualPinSetup);
  }, [isPinShown, cancelManualPinSetup]);

  const inSight = useSyncExternalStore(order.subscribe, () => order.get().inSight);
  // None on the pages of alarms and check-ins: a hold in the tab bar's place raises an alarm there.
  const hasBanner = inSight === 'page' && !isPinShown && (isMessengerShown || !facts?.weight);
  // Alerts are hidden by an alarm, a check-in, a call, the lock and the forced update, where they would take the first tap.
  // The other gates show alerts of their own.
  useLayersWait(gate === null ? inSight !== 'page' : gate === 'lock' || gate === 'update');
  useScreenshotAllowance(route, messenger.visible);
  useNotificationRegistration();
  usePresenceReporter();
  const isOpen = gate === null && isStackReady;
  useLayoutEffect(() => order.tell({ gate: !isOpen }), [isOpen]);
  useRoutingFromOutside(isOpen);

  useEffect(() => {
    if (isSplashOver) hideSplash();
  }, [isSplashOver]);

  // A gate takes the stack's place: the next stack starts from its first page.
  useEffect(() => {
    if (gate !== null) setStackReady(false);
  }, [gate]);

  return (
    <View style={[styles.window, { backgroundColor: theme.background }]} {...touches}>
      {isCallHidden && <CallLine onOpen={gate === null ? messenger.showCall : undefined} />}
      <View style={styles.fill} {...hiddenBar}>
        <SafeAreaInsetsContext
          value={{ ...insets, top: isCallHidden ? 0 : insets.top, bottom: insets.bottom + bannerRoom }}
        >
          <Covered by={isMessengerShown} style={styles.fill} pointerEvents={isMessengerShown ? 'none' : 'auto'}>
            {GateScreen ? (
              <GateScreen />
            ) : (
              <Covered by={isPinShown} style={styles.fill}>
                <MainStack
                  initialRoute={hasSession ? 'Launcher' : 'Onboarding'}
                  onReady={() => setStackReady(true)}
                  onRoute={setRoute}
                />
              </Covered>
            )}
            {gate === null && isPinShown && (
              <View style={[StyleSheet.absoluteFill, { backgroundColor: colors.background }]}>
                <AppLockScreen />
              </View>
            )}
          </Covered>
          {messenger.hasOpened && (
            <View style={[StyleSheet.absoluteFill, !isMessengerShown && { display: 'none' }]}>
              <InSight value={isMessengerShown}>
                <MessagesHost isInFront={isMessengerShown} />
              </InSight>
            </View>
          )}
          <DeafSecond hasRaisingFoot={!isMessengerShown && !isPinShown && gate === null && hasRaisingFoot(route)} />
        </SafeAreaInsetsContext>
        {gate === null && (
          // The messenger and the pages with colours of their own are dark by day, too.
          <NightColors isOn={isMessengerShown || !!facts?.palette}>
            {activeTab && <HomeTabBar active={activeTab} navigation={tabBarNavigation} />}
            {hasBanner && <UpdateBanner barVisible={!!activeTab} onRoom={setBannerRoom} />}
          </NightColors>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({ window: { flex: 1 }, fill: { flex: 1 } });
