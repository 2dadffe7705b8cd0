import { holds } from './holds';
import type { RouteName } from './pages';
import { navigationRef, openOnTop } from './root';
import { onRouteChange } from './routeChanges';
import type { Destination, RouteArguments } from './routeParams';
import { createRouteRequests, type RouteRequest } from './routeRequests';

let hideMessenger = () => {};

/** The messenger lies over the whole stack: it is hidden when a page opens from outside. */
export const onMessengerCovers = (hide: () => void): void => {
  hideMessenger = hide;
};

export const routeRequests = createRouteRequests((request) => {
  if (!navigationRef.isReady()) return false;
  if (!request.canWait) hideMessenger();
  openOnTop(request, request.inPlaceOf);
  return true;
});

onRouteChange(() => {
  const pages = navigationRef.getRootState()?.routes ?? [];
  routeRequests.setStanding(pages.map(({ name, params }) => ({ route: name as RouteName, params })));
});

holds.subscribe(() => routeRequests.holdBack(holds.isUnderWay()));

/** Shows the emergency number: without a session there is no circle to alarm. */
export const emergencyCard = { route: 'NineNineNine', signedOut: true, isOutcome: true } satisfies RouteRequest;

/** Opens a page of the main stack as soon as no gate is up, above everything else. */
export const openRoute = <Name extends RouteName>(route: Name, ...[params]: RouteArguments<Name>): void =>
  void routeRequests.ask({ route, params } as Destination);

/** Opens the page with the outcome of an action, in place of the page on which the user took it. */
export const openOutcome = (page: RouteRequest, inPlaceOf?: string): void =>
  void routeRequests.ask({ ...page, isOutcome: true, inPlaceOf });
