import { navigateRoot, navigationRef, type PlainRoute, replaceRoot } from '#/navigation';

/** How the bar moves the main stack; nothing happens while there is none. */
export interface TabBarNavigation {
  navigate(route: PlainRoute): void;
  replace(route: PlainRoute): void;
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
