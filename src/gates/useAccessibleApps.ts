import { useEffect, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { onAppActive } from '#/platform/appState';
import { accessibleApps, isKnownFor } from './accessibleApps';

/** The user's sub-apps, or null while nothing is known yet. */
export function useAccessibleApps() {
  const { token } = useAuth();
  const { apps, error } = useSyncExternalStore(accessibleApps.subscribe, accessibleApps.get);

  const reload = () => {
    if (token) void accessibleApps.load(token);
  };
  useEffect(reload, [token]);
  // A sub-app may be back from its maintenance.
  useEffect(() => onAppActive((active) => active && token && void accessibleApps.load(token)), [token]);

  const isAnswered = token === null || error !== null;
  return { apps: (token && isKnownFor(token) ? apps : null) ?? (isAnswered ? [] : null), error, reload };
}
