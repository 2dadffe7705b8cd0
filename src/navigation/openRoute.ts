import { Keyboard } from 'react-native';
import { deafSecond } from './deafSecond';
import { order } from './order';
import type { RouteName } from './pages';
import { navigationRef, openOnTop } from './root';
import type { Destination } from './routeParams';
import { createRouteRequests, type RouteRequest } from './routeRequests';

/** What has waited for longer may be of last night. */
const LASTS_MS = 60 * 60_000;
/** What then opens in the place of a page that acts by itself. */
const WHEN_OLD: Partial<Record<RouteName, Destination>> = {
  AlarmCountdown: { route: 'AlarmPress' },
  EscortsAvailability: { route: 'EscortsAvailability' },
};

const inSight = () => order.page()?.key ?? order.get().layer;

/** The one door through which anything opens that no screen has opened. */
function open(request: RouteRequest, since: number): boolean {
  if (!navigationRef.isReady()) return false;
  const before = inSight();
  if ('show' in request) {
    request.show();
  } else {
    order.uncoverStack();
    const isOld = Date.now() - since > LASTS_MS;
    openOnTop((isOld && WHEN_OLD[request.route]) || request, request.inPlaceOf);
  }
  order.hasMoved();
  if (inSight() === before) return true;
  // On a phone it stays when the field that it belongs to is covered, and would hide the lower half of an alarm.
  Keyboard.dismiss();
  // Whoever taps a notification expects its page.
  if (!request.asked || request.isOutcome) deafSecond.begin();
  return true;
}

export const routeRequests = createRouteRequests(open, () => order.get().front);
order.subscribe(routeRequests.look);

/** Shows the emergency number: without a session there is no circle to alarm. */
export const emergencyCard = { route: 'NineNineNine' } satisfies RouteRequest;

/** Opens the page with the outcome of an action once it is known, in place of the page on which the user took it. */
export async function openOutcome(outcome: RouteRequest | Promise<RouteRequest>, inPlaceOf?: string): Promise<void> {
  routeRequests.ask({ ...(await outcome), isOutcome: true, inPlaceOf });
}
