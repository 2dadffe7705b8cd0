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

/** Helps where there is no session, and so no circle that the app could tell. */
export const emergencyCard = { route: 'NineNineNine', signedOut: true, isOutcome: true } satisfies RouteRequest;

/** Opens a page of the main stack as soon as no gate is up, above everything else. */
export const openRoute = <Name extends RouteName>(route: Name, ...[params]: RouteArguments<Name>): void =>
  routeRequests.ask({ route, params } as Destination);

/** Shows what has come of something that the user did, in the place of the page that she did it on. */
export const openOutcome = (page: RouteRequest, inPlaceOf?: string): void =>
  routeRequests.ask({ ...page, isOutcome: true, inPlaceOf });
