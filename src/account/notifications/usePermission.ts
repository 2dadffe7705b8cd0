import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import {
  hasNotificationPermission,
  isNotificationPermissionFinal,
  registerDeviceToken,
  requestNotificationPermission,
} from '#/api/pushRegistration';
import { inBackground } from '#/base/inBackground';
import { onAppActive } from '#/platform/appState';
import { openAppSettings } from '#/platform/links';

/** Whether the phone lets the app notify its user, and the way to allow it. */
export function usePermission() {
  const { token } = useAuth();
  // True until the phone has answered, so that no card flashes up.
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
    // After a second refusal the system shows no prompt any more, so its settings are opened.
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
