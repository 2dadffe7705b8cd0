import { DarkTheme, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { useEffect } from 'react';
import { listenAboveStack } from '#/platform/backButton';
import { useTheme } from '#/ui/theme';
import { navigationRef } from './navigation';
import { pageId } from './pageId';
import { ROUTE_NAMES, type RouteName } from './routeNames';
import type { RootParamList } from './routeParams';
import { ROUTE_SCREENS } from './routeScreens';

const Stack = createNativeStackNavigator<RootParamList>();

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
        screenOptions={{ headerShown: false, contentStyle: { backgroundColor: theme.background } }}
      >
        {ROUTE_NAMES.map((name) => (
          <Stack.Screen
            key={name}
            name={name}
            component={ROUTE_SCREENS[name]}
            getId={({ params }) => pageId(name, params)}
          />
        ))}
      </Stack.Navigator>
    </NavigationContainer>
  );
}
