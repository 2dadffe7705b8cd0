import { navigateRoot, navigationRef } from '../navigation';
import type { RouteName } from '../routeNames';
import { createRouteRequests } from './requests';

let hideMessenger = () => {};

/** The messenger lies over the whole stack: a page that is brought to light takes it away. */
export const onPageNeedsLight = (hide: () => void): void => {
  hideMessenger = hide;
};

export const routeRequests = createRouteRequests(({ route, params, staysUnderMessenger }) => {
  if (!navigationRef.isReady()) return false;
  if (!staysUnderMessenger) hideMessenger();
  navigateRoot(route, params);
  return true;
});

/** Opens a page of the main stack as soon as no gate is up, above everything else. */
export const openRoute = (route: RouteName, params?: object): void => routeRequests.ask({ route, params });
