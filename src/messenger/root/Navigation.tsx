import {
  BaseNavigationContainer,
  CommonActions,
  DarkTheme,
  DefaultTheme,
  LinkingContext,
  LocaleDirContext,
  NavigationIndependentTree,
  useIsFocused,
  useNavigationContainerRef,
} from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import type { ReactNode } from 'react';
import { useContext } from 'react';
import { I18nManager, StatusBar } from 'react-native';
import { offerMessengerNavigation } from '#/platform/offerNavigation';
import { PageLayers } from '#/ui/modal';
import { InSight } from '#/ui/reader';
import type { MessengerRoutes } from '../navigation/routes';
import { useMessengerBack } from '../navigation/useMessengerBack';
import { TileContext } from '../seams/tileSeams';
import { useTheme } from '../ui/ThemeProvider';
import { SCREENS } from './screens';

/** No address leads to a page of the messenger. */
const NO_LINKS = { options: undefined };

const Stack = createNativeStackNavigator<MessengerRoutes>();

function Page({ children }: { children: ReactNode }) {
  return (
    <InSight value={useIsFocused()}>
      <PageLayers>{children}</PageLayers>
    </InSight>
  );
}

/**
 * The messenger's pages, in a container of their own. It is the bare one: the usual one listens to the phone's back
 * button by itself, and would take presses that are meant for the app below while the messenger is hidden.
 */
export function Navigation() {
  const { theme } = useTheme();
  const { visible = false } = useContext(TileContext);
  const stack = useNavigationContainerRef<MessengerRoutes>();
  const isDark = theme.mode === 'dark';

  useMessengerBack(() => {
    if (!stack.isReady() || !stack.canGoBack()) return false;
    stack.goBack();
    return true;
  });

  return (
    <>
      {visible && <StatusBar barStyle={isDark ? 'light-content' : 'dark-content'} backgroundColor={theme.surface} />}
      <NavigationIndependentTree>
        <LocaleDirContext value={I18nManager.getConstants().isRTL ? 'rtl' : 'ltr'}>
          <LinkingContext value={NO_LINKS}>
            <BaseNavigationContainer
              ref={stack}
              onReady={() =>
                offerMessengerNavigation((route, params) => stack.dispatch(CommonActions.navigate(route, params)))
              }
              theme={{
                ...(isDark ? DarkTheme : DefaultTheme),
                dark: isDark,
                colors: {
                  background: theme.bg,
                  card: theme.surface,
                  text: theme.text,
                  border: theme.border,
                  primary: theme.accent,
                  notification: theme.accent,
                },
              }}
            >
              <Stack.Navigator
                initialRouteName="Home"
                screenLayout={({ children }) => <Page>{children}</Page>}
                screenOptions={{ headerShown: false, animation: 'none', contentStyle: { backgroundColor: theme.bg } }}
              >
                {(Object.keys(SCREENS) as (keyof MessengerRoutes)[]).map((name) => (
                  <Stack.Screen key={name} name={name} component={SCREENS[name]} />
                ))}
              </Stack.Navigator>
            </BaseNavigationContainer>
          </LinkingContext>
        </LocaleDirContext>
      </NavigationIndependentTree>
    </>
  );
}
