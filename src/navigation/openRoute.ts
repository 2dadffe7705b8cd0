import { Keyboard } from 'react-native';
import { deafSecond } from './deafSecond';
import { front, levelOfPage } from './front';
import { holds } from './holds';
import { layers, standingPages } from './layers';
import type { RouteName } from './pages';
import { navigationRef, openOnTop } from './root';
import type { Destination, RouteArguments } from './routeParams';
import { createRouteRequests, levelOf, type RouteRequest } from './routeRequests';

/** The one door through which anything opens that no screen has opened. */
function open(request: RouteRequest): boolean {
  if (!navigationRef.isReady()) return false;
  const inFront = front.key();
  if ('show' in request) {
    request.show();
  } else {
    const before = standingPages();
    // The page of an alarm that has ended is opened anew for the next one, which no gate may cover.
    const earlier = request.isOutcome && before.find(({ name }) => name === request.route);
    if (earlier) front.forgetLevel(earlier.key);
    openOnTop(request, request.inPlaceOf);
    // An ordinary page that nobody has asked for opens beneath the messenger.
    if (request.asked || levelOf(request) !== 'page') for (const layer of layers) layer.cover(before);
  }
  front.hasMoved();
  const isCovered = front.key() !== inFront;
  // On a phone it stays when the field that it belongs to is covered, and would hide the lower half of an alarm.
  if (isCovered) Keyboard.dismiss();
  // Whoever taps a notification expects its page.
  const isExpected = request.asked && !request.isOutcome;
  if (!isExpected && isCovered) deafSecond.begin();
  return true;
}

export const routeRequests = createRouteRequests(open, front.get);

front.subscribe(() => {
  // Behind a gate there is no stack; what stood in it is still needed then.
  if (!navigationRef.isReady()) return;
  routeRequests.setStanding(
    standingPages().map((page) => ({ route: page.name as RouteName, params: page.params, level: levelOfPage(page) })),
  );
});

holds.subscribe(() => routeRequests.holdBack(holds.isUnderWay()));

/** Shows the emergency number: without a session there is no circle to alarm. */
export const emergencyCard = { route: 'NineNineNine', signedOut: true, isOutcome: true } satisfies RouteRequest;

/** Opens a page of the main stack when its turn has come. */
export const openRoute = <Name extends RouteName>(route: Name, ...[params]: RouteArguments<Name>): void =>
  routeRequests.ask({ route, params } as Destination);

/**
 * Opens the page with the outcome of an action once it is known, in place of the page on which the user took it. If she has
 * gone to another page since, it waits where any other page would.
 */
export async function openOutcome(outcome: RouteRequest | Promise<RouteRequest>, inPlaceOf?: string): Promise<void> {
  const actedOn = inPlaceOf ?? front.key();
  const page = await outcome;
  routeRequests.ask({ ...page, isOutcome: true, inPlaceOf, asked: front.key() === actedOn });
}
