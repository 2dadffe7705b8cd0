import { DarkTheme, NavigationContainer, useIsFocused } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { type ReactNode, useEffect } from 'react';
import {
  navigationRef,
  order,
  pageFacts,
  pageId,
  ROUTE_NAMES,
  type RootParamList,
  type RouteName,
  useStack,
} from '#/navigation';
import { listenAboveStack } from '#/platform/backButton';
import { APP_PALETTES, AppPaletteContext } from '#/ui/frame';
import { ErrorBoundary } from '#/ui/kit/ErrorBoundary';
import { PageLayers } from '#/ui/modal';
import { InSight } from '#/ui/reader';
import { NightTheme, useTheme } from '#/ui/theme';
import { alarmNotice } from './push/alarmNotice';
import { ROUTE_SCREENS } from './routeScreens';

const Stack = createNativeStackNavigator<RootParamList>();

/** Around every page. A sub-app with colours of its own is dark by day, too. */
function Page({ name, children }: { name: RouteName; children: ReactNode }) {
  const { palette } = pageFacts(name);
  const { canGoBack, goBack } = useStack();
  const page = (
    <InSight value={useIsFocused()}>
      <PageLayers>
        <ErrorBoundary onFailedAgain={canGoBack() ? goBack : undefined}>{children}</ErrorBoundary>
      </PageLayers>
    </InSight>
  );
  if (!palette) return page;
  return (
    <NightTheme>
      <AppPaletteContext value={APP_PALETTES[palette]}>{page}</AppPaletteContext>
    </NightTheme>
  );
}

interface Props {
  initialRoute: RouteName;
  onReady: () => void;
  /** Tells which page is in front, at first and after every move. */
  onRoute: (route: RouteName | undefined) => void;
}

/** Every page of the app outside the messenger. */
export function MainStack({ initialRoute, onReady, onRoute }: Props) {
  const { theme } = useTheme();
  useEffect(listenAboveStack, []);
  const tellRoute = () => onRoute(navigationRef.getCurrentRoute()?.name as RouteName | undefined);
  return (
    <NavigationContainer
      ref={navigationRef}
      onReady={() => {
        tellRoute();
        order.hasMoved();
        onReady();
      }}
      onStateChange={tellRoute}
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
        initialRouteName={initialRoute}
        screenListeners={({ route }) => ({ beforeRemove: () => alarmNotice.hide(route) })}
        screenOptions={{ headerShown: false, contentStyle: { backgroundColor: theme.background } }}
      >
        {ROUTE_NAMES.map((name) => (
          <Stack.Screen
            key={name}
            name={name}
            component={ROUTE_SCREENS[name]}
            getId={({ params }) => pageId(name, params)}
            layout={({ children }) => <Page name={name}>{children}</Page>}
          />
        ))}
      </Stack.Navigator>
    </NavigationContainer>
  );
}
