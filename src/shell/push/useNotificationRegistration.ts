import { useEffect } from 'react';
import { useAuth } from '#/api/AuthProvider';
import {
  giveUpStaleToken,
  hasNotificationPermission,
  onTokenRefresh,
  registerDeviceToken,
  unregisterDeviceToken,
} from '#/api/pushRegistration';
import { onAppActive } from '#/platform/appState';

/**
 * Keeps the back end informed of whether pushes reach this phone: a circle relies on it. The permission may be taken
 * back while the app is away, so each return to it looks again and repeats what has failed before.
 */
export function useNotificationRegistration() {
  const { token } = useAuth();

  useEffect(() => {
    let isCurrent = true;
    let reported: boolean | undefined;
    const report = async () => {
      if (!token) return void (await giveUpStaleToken());
      const isAllowed = await hasNotificationPermission();
      if (!isCurrent || isAllowed === reported) return;
      const isDone = await (isAllowed ? registerDeviceToken(token) : unregisterDeviceToken(token));
      if (isDone) reported = isAllowed;
    };
    void report();
    const stops = [onAppActive((isActive) => void (isActive && report()))];
    if (token) stops.push(onTokenRefresh(token));
    return () => {
      isCurrent = false;
      for (const stop of stops) stop();
    };
  }, [token]);
}
