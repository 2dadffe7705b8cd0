import { type ComponentType, useEffect, useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { StyleSheet, View } from 'react-native';
import { SafeAreaInsetsContext, useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAuth } from '#/api/AuthProvider';
import { type Gate, UpdateBanner, useDisclaimer } from '#/gates';
import { useLanguagePicker } from '#/i18n';
import { MessagesHost } from '#/messenger';
import { order, pageFacts, type RouteName, useMessagesTile, useScreenshotAllowance } from '#/navigation';
import { mark } from '#/platform/marks';
import { hideSplash } from '#/platform/splash';
import { watchTouches } from '#/platform/touch';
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
import { useAroundStack } from './useAroundStack';
import { useGate } from './useGate';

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

/** A module runs when something first reads its exports. This runs those of the first page while the splash stands. */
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

  const [route, setRoute] = useState<RouteName>();
  const [isStackReady, setStackReady] = useState(false);
  const gate = useGate(isStarting || !hasSplashStood);
  const messenger = useMessagesTile();
  const { isMessengerShown, activeTab, isCallHidden, hasBanner } = useAroundStack(route, gate);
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
          <NightColors isOn={isMessengerShown || !!(route && pageFacts(route).palette)}>
            {activeTab && <HomeTabBar active={activeTab} navigation={tabBarNavigation} />}
            {hasBanner && <UpdateBanner barVisible={!!activeTab} onRoom={setBannerRoom} />}
          </NightColors>
        )}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({ window: { flex: 1 }, fill: { flex: 1 } });
