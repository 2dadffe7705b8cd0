import { navigateRoot, navigationRef } from '../navigation';
import { onRouteChange } from '../push/routeChanges';
import type { RouteName } from '../routeNames';
import { createRouteRequests, type RouteRequest } from './requests';

let hideMessenger = () => {};

/** The messenger lies over the whole stack: a page that is brought to light takes it away. */
export const onPageNeedsLight = (hide: () => void): void => {
  hideMessenger = hide;
};

export const routeRequests = createRouteRequests(({ route, params, staysUnderMessenger, isOpen }) => {
  if (!navigationRef.isReady()) return false;
  if (!staysUnderMessenger) hideMessenger();
  if (!isOpen) navigateRoot(route, params);
  return true;
});

onRouteChange(() => {
  const pages = navigationRef.getRootState()?.routes ?? [];
  routeRequests.setStanding(pages.map(({ name, params }) => ({ route: name as RouteName, params })));
});

/** Helps whoever has no session, and so nobody whom the app could tell. */
export const emergencyCard: RouteRequest = { route: 'NineNineNine', signedOut: true };
export const openEmergencyCard = (isOpen = false): void => routeRequests.ask({ ...emergencyCard, isOpen });

/** Opens a page of the main stack as soon as no gate is up, above everything else. */
export const openRoute = (route: RouteName, params?: object, isOpen = false): void =>
  routeRequests.ask({ route, params, isOpen });
