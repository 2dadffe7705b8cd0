import { DarkTheme, NavigationContainer } from '@react-navigation/native';
import { createNativeStackNavigator } from '@react-navigation/native-stack';
import { useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { hideSplash } from '#/platform/splash';
import { LaunchSplash } from '#/ui/LaunchSplash';
import { useTheme } from '#/ui/theme';
import { gateFor } from './gates/gate';
import { navigationRef, replaceRoot } from './navigation';
import { ROUTE_NAMES } from './routeNames';
import type { RootParamList } from './routeParams';
import { ROUTE_SCREENS } from './routeScreens';

const MIN_SPLASH_MS = 2000;

const Stack = createNativeStackNavigator<RootParamList>();

export function AppNavigator() {
  const { theme } = useTheme();
  const { token, isLoading, dobRequired } = useAuth();
  const hasSession = token !== null;
  const [hasSplashStood, setSplashStood] = useState(false);

  useEffect(() => {
    const timer = setTimeout(() => setSplashStood(true), MIN_SPLASH_MS);
    return () => clearTimeout(timer);
  }, []);

  const gate = gateFor({
    isLoading: isLoading || !hasSplashStood,
    hasSession,
    forceUpdate: false,
    languagePicked: true,
    disclaimerAccepted: true,
    needsPinSetup: false,
    isLocked: false,
    dobRequired: dobRequired && false,
  });
  const isReady = gate !== 'splash';

  useEffect(() => {
    if (isReady) hideSplash();
  }, [isReady]);

  // Without a gate in between, nothing builds the stack anew when a session begins or ends.
  useEffect(() => {
    if (gate === null) replaceRoot(hasSession ? 'Launcher' : 'Onboarding');
  }, [gate, hasSession]);

  return (
    <View style={[styles.window, { backgroundColor: theme.background }]}>
      {gate === null ? (
        <NavigationContainer
          ref={navigationRef}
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
      ) : (
        <LaunchSplash />
      )}
    </View>
  );
}

const styles = StyleSheet.create({ window: { flex: 1 } });
