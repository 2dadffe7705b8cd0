import { StatusBar } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { AuthProvider } from '#/api/AuthProvider';
import { useLanguageSync } from '#/api/useLanguageSync';
import { LanguagePickerProvider, LanguageProvider } from '#/i18n';
import { LaunchSplash } from '#/ui/LaunchSplash';
import { installSecureAlert, SecureAlertHost, SecureModalHost } from '#/ui/modal';
import { AppThemeProvider, useTheme } from '#/ui/theme';
import { AppNavigator } from './AppNavigator';

installSecureAlert();

export function App() {
  return (
    <GestureHandlerRootView style={{ flex: 1 }}>
      <SafeAreaProvider>
        <AppThemeProvider>
          <LanguageProvider splash={<LaunchSplash />}>
            <ThemedStatusBar />
            <LanguagePickerProvider>
              <AuthProvider>
                <SessionFollowers />
                <SecureModalHost>
                  <AppNavigator />
                  <SecureAlertHost />
                </SecureModalHost>
              </AuthProvider>
            </LanguagePickerProvider>
          </LanguageProvider>
        </AppThemeProvider>
      </SafeAreaProvider>
    </GestureHandlerRootView>
  );
}

function ThemedStatusBar() {
  const { theme } = useTheme();
  return (
    <StatusBar translucent backgroundColor="transparent" barStyle={theme.isDark ? 'light-content' : 'dark-content'} />
  );
}

/** What follows the session for the whole life of the app and draws nothing. */
function SessionFollowers() {
  useLanguageSync();
  return null;
}
