import { useEffect } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { hasNotificationPermission, onTokenRefresh, registerDeviceToken } from '#/api/pushRegistration';

/** Keeps the back end informed of where pushes reach this phone, while somebody is signed in and allows them. */
export function useNotificationRegistration() {
  const { token } = useAuth();

  useEffect(() => {
    if (!token) return;
    let isCurrent = true;
    let stopRenewals = () => {};
    const register = async () => {
      if (!(await hasNotificationPermission()) || !isCurrent) return;
      await registerDeviceToken(token);
      if (isCurrent) stopRenewals = onTokenRefresh(token);
    };
    void register();
    return () => {
      isCurrent = false;
      stopRenewals();
    };
  }, [token]);
}
