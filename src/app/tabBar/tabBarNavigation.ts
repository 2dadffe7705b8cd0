import { navigateRoot, navigationRef, replaceRoot } from '../navigation';
import type { RouteName } from '../routeNames';

/** How the bar moves the main stack; nothing happens while there is none. */
export interface TabBarNavigation {
  navigate(route: RouteName): void;
  replace(route: RouteName): void;
  popToTop(): void;
}

export const tabBarNavigation: TabBarNavigation = {
  navigate: (route) => navigateRoot(route),
  replace(route) {
    // The launcher stays at the bottom, so that the back button leads home and not out of the app.
    const isAtHome = navigationRef.isReady() && navigationRef.getCurrentRoute()?.name === 'Launcher';
    if (isAtHome) navigateRoot(route);
    else replaceRoot(route);
  },
  popToTop: () => navigateRoot('Launcher'),
};
