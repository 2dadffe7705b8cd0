import { useEffect, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { isAppActive, onAppActive } from '#/platform/appState';
import { navigationRef } from '../navigation';
import { createPresenceReporter, screenKeyForRoute } from './presence';
import { onRouteChange } from './routeChanges';

const currentScreenKey = () =>
  screenKeyForRoute(navigationRef.isReady() ? navigationRef.getCurrentRoute()?.name : undefined);

/** Tells the back end which page is in front and whether the app is, while somebody is signed in. */
export function usePresenceReporter() {
  const { token } = useAuth();
  const [reporter] = useState(createPresenceReporter);

  useEffect(() => {
    reporter.setToken(token);
    if (!token) return;
    const report = (foreground: boolean) => void reporter.report({ screenKey: currentScreenKey(), foreground });
    const stops = [onRouteChange(() => report(isAppActive())), onAppActive(report)];
    report(isAppActive());
    return () => {
      for (const stop of stops) stop();
    };
  }, [reporter, token]);
}
