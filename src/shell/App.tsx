import { StatusBar } from 'react-native';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { AuthProvider, useAuth } from '#/api/AuthProvider';
import { useLanguageSync } from '#/api/useLanguageSync';
import { DisclaimerProvider, MaintenanceCardHost, UpdateProvider, WelcomeCodesProvider } from '#/gates';
import { LanguagePickerProvider, LanguageProvider } from '#/i18n';
import { MessagesTileProvider, useAppScreenshotAccess } from '#/navigation';
import { ReadingViewProvider } from '#/ui/frame';
import { ErrorBoundary } from '#/ui/kit/ErrorBoundary';
import { LaunchSplash } from '#/ui/LaunchSplash';
import { AppLockProvider } from '#/ui/lock';
import { installSecureAlert, SecureAlertHost, SecureModalHost } from '#/ui/modal';
import { AppThemeProvider, useTheme } from '#/ui/theme';
import { AppNavigator } from './AppNavigator';
import { LauncherPrefsProvider } from './launcher/LauncherPrefsProvider';

installSecureAlert();

export function App() {
  return (
    <ErrorBoundary>
      <SafeAreaProvider initialMetrics={initialWindowMetrics}>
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
