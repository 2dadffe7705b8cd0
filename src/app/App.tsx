import { StatusBar } from 'react-native';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { SafeAreaProvider } from 'react-native-safe-area-context';
import { AuthProvider, useAuth } from '#/api/AuthProvider';
import { useLanguageSync } from '#/api/useLanguageSync';
import { LanguagePickerProvider, LanguageProvider } from '#/i18n';
import { ErrorBoundary } from '#/ui/kit/ErrorBoundary';
import { LaunchSplash } from '#/ui/LaunchSplash';
import { AppLockProvider } from '#/ui/lock';
import { installSecureAlert, SecureAlertHost, SecureModalHost } from '#/ui/modal';
import { AppThemeProvider, useTheme } from '#/ui/theme';
import { AppNavigator } from './AppNavigator';
import { DisclaimerProvider } from './gates/DisclaimerProvider';
import { UpdateProvider } from './gates/UpdateProvider';
import { WelcomeCodesProvider } from './gates/WelcomeCodesProvider';
import { LauncherPrefsProvider } from './launcher/LauncherPrefsProvider';
import { MaintenanceCardHost } from './launcher/MaintenanceCardHost';
import { MessagesTileProvider } from './messenger/MessagesTileProvider';
import { ReadingViewProvider } from './readingView';
import { useAppScreenshotAccess } from './screenshots/useScreenshots';

installSecureAlert();

export function App() {
  return (
    <ErrorBoundary>
      <GestureHandlerRootView style={{ flex: 1 }}>
        <SafeAreaProvider>
          <AppThemeProvider>
            <LanguageProvider splash={<LaunchSplash />}>
              <ThemedStatusBar />
              <UpdateProvider>
                <DisclaimerProvider>
                  <LanguagePickerProvider>
                    <AuthProvider>
                      <SessionFollowers />
                      <AppLockProvider>
                        <LauncherPrefsProvider>
                          <WelcomeCodesProvider>
                            <MessagesTileProvider>
                              <ReadingViewProvider>
                                <SecureModalHost>
                                  <AppNavigator />
                                  <SecureAlertHost />
                                  <MaintenanceCardHost />
                                </SecureModalHost>
                              </ReadingViewProvider>
                            </MessagesTileProvider>
                          </WelcomeCodesProvider>
                        </LauncherPrefsProvider>
                      </AppLockProvider>
                    </AuthProvider>
                  </LanguagePickerProvider>
                </DisclaimerProvider>
              </UpdateProvider>
            </LanguageProvider>
          </AppThemeProvider>
        </SafeAreaProvider>
      </GestureHandlerRootView>
    </ErrorBoundary>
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
  useAppScreenshotAccess(useAuth().token);
  useLanguageSync();
  return null;
}
