import { useLayoutEffect, useState, useSyncExternalStore } from 'react';
import { StatusBar } from 'react-native';
import { initialWindowMetrics, SafeAreaProvider } from 'react-native-safe-area-context';
import { AuthProvider, useAuth } from '#/api/AuthProvider';
import { useLanguageSync } from '#/api/useLanguageSync';
import { createStore } from '#/base/store';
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
import { endLaunch } from './routing/launch';

installSecureAlert();

const newestRoot = createStore<object | null>(null);

/**
 * After a change of its letter size or language, the phone starts the app's page anew before it ends the old one, in the
 * same script. Two pages at a time would take the session from each other.
 */
function useIsNewestRoot() {
  const [root] = useState(() => ({}));
  useLayoutEffect(() => {
    newestRoot.set(root);
    return () => {
      if (newestRoot.get() === root) endLaunch();
    };
  }, [root]);
  return useSyncExternalStore(newestRoot.subscribe, newestRoot.get) === root;
}

export function App() {
  if (!useIsNewestRoot()) return null;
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
