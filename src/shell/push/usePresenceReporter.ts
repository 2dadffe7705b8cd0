import { useEffect, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { createPresenceReporter } from '#/api/presence';
import { navigationRef, onRouteChange, pageFacts, type RouteName } from '#/navigation';
import { isAppActive, onAppActive } from '#/platform/appState';

/** What the back end knows the page in front by. */
export function screenKeyForRoute(route?: RouteName): string {
  return route ? (pageFacts(route).presence ?? `parent:${route}`) : 'parent:unknown';
}

const currentScreenKey = () =>
  screenKeyForRoute(navigationRef.isReady() ? (navigationRef.getCurrentRoute()?.name as RouteName) : undefined);

/** Tells the back end which page is in front and whether the app is, while a user is signed in. */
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
