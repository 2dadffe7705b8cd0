import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import {
  hasNotificationPermission,
  isNotificationPermissionFinal,
  registerDeviceToken,
  requestNotificationPermission,
} from '#/api/pushRegistration';
import { inBackground } from '#/inBackground';
import { onAppActive } from '#/platform/appState';
import { openAppSettings } from '#/platform/links';

/** Whether the phone lets the app notify its user, and the way to allow it. */
export function usePermission() {
  const { token } = useAuth();
  // Until the phone has answered, nothing is said about it.
  const [isGranted, setGranted] = useState(true);

  useFocusEffect(
    useCallback(() => {
      const check = () => void hasNotificationPermission().then(setGranted);
      check();
      return onAppActive((isActive) => isActive && check());
    }, []),
  );

  /** Resolves with false when the user has just refused. */
  async function turnOn(): Promise<boolean> {
    // The system asks no more after a second refusal: only its settings help then.
    if (await isNotificationPermissionFinal()) {
      inBackground(openAppSettings());
      return true;
    }
    const granted = await requestNotificationPermission();
    setGranted(granted);
    if (granted && token) await registerDeviceToken(token);
    return granted;
  }

  return { isGranted, turnOn };
}
