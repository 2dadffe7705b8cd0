import { useEffect, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { accessibleApps } from './accessibleApps';

/** The user's sub-apps, or null while nothing is known yet. */
export function useAccessibleApps() {
  const { token } = useAuth();
  const { apps, error } = useSyncExternalStore(accessibleApps.subscribe, accessibleApps.get);

  const reload = () => {
    if (token) void accessibleApps.load(token);
  };
  useEffect(reload, [token]);

  const isAnswered = token === null || error !== null;
  return { apps: (token ? apps : null) ?? (isAnswered ? [] : null), error, reload };
}
