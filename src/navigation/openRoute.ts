import type { RouteName } from './pages';
import { navigateRoot, navigationRef } from './root';
import { onRouteChange } from './routeChanges';
import type { Destination, RouteArguments } from './routeParams';
import { createRouteRequests, type RouteRequest } from './routeRequests';

let hideMessenger = () => {};

/** The messenger lies over the whole stack: a page that is brought to light takes it away. */
export const onPageNeedsLight = (hide: () => void): void => {
  hideMessenger = hide;
};

export const routeRequests = createRouteRequests(({ route, params, staysUnderMessenger, isOpen }) => {
  if (!navigationRef.isReady()) return false;
  if (!staysUnderMessenger) hideMessenger();
  if (!isOpen) navigateRoot<RouteName>(route, params);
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
export const openRoute = <Name extends RouteName>(route: Name, ...[params]: RouteArguments<Name>): void =>
  routeRequests.ask({ route, params } as Destination);

/** For a page that is open already: opens it again if a gate takes the stack away before anybody could read it. */
export const keepRoute = <Name extends RouteName>(route: Name, ...[params]: RouteArguments<Name>): void =>
  routeRequests.ask({ ...({ route, params } as Destination), isOpen: true });
