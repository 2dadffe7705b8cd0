import { CommonActions, createNavigationContainerRef, StackActions } from '@react-navigation/native';
import { offerNavigation } from '#/platform/offerNavigation';
import { isSamePage, type RouteName } from './pages';
import type { Destination, PlainRoute, RootParamList, RouteArguments } from './routeParams';

const POLL_MS = 100;
const MAX_POLLS = 1200;
const SETTLE_MS = 350;

/** The main stack, for code that is no screen. It is not ready while the splash or a gate stands in its place. */
export const navigationRef = createNavigationContainerRef<RootParamList>();

/** Goes back to the route where it is open already, else opens it on top. */
function navigate(route: string, params?: object) {
  // The library's own types want each route by its literal name.
  const to = navigationRef.navigate as (name: string, params?: object, options?: { pop: boolean }) => void;
  to(route, params, { pop: true });
}

/**
 * Opens a page above all others. A page that is open already moves to the top. Only the page with the key `inPlaceOf`
 * is removed.
 */
export function openOnTop({ route, params }: Destination, inPlaceOf?: string): void {
  navigationRef.dispatch((state) => {
    const page = { route, params };
    const standing = state.routes.find((other) =>
      isSamePage({ route: other.name as RouteName, params: other.params }, page),
    );
    const others = state.routes.filter((other) => other !== standing && other.key !== inPlaceOf);
    const routes = [...others, { key: standing?.key, name: route, params }];
    return CommonActions.reset({ ...state, routes, index: others.length });
  });
}

/** Does nothing while the stack is not ready. */
export function navigateRoot<Name extends RouteName>(route: Name, ...[params]: RouteArguments<Name>): void {
  if (navigationRef.isReady()) navigate(route, params);
}

export function replaceRoot(route: PlainRoute): void {
  if (navigationRef.isReady()) navigationRef.dispatch(StackActions.replace(route));
}

/** Navigates once the stack exists. The app's own requests, such as pushes, wait in `routeRequests` instead. */
export function navigateRootWhenReady<Name extends RouteName>(route: Name, ...to: RouteArguments<Name>): void {
  const poll = (left: number) => {
    if (navigationRef.isReady()) setTimeout(() => navigateRoot(route, ...to), SETTLE_MS);
    else if (left > 0) setTimeout(poll, POLL_MS, left - 1);
  };
  poll(MAX_POLLS);
}

/** False on the first page, from which the phone leaves the app. */
function goBack() {
  const canGoBack = navigationRef.isReady() && navigationRef.canGoBack();
  if (canGoBack) navigationRef.goBack();
  return canGoBack;
}

offerNavigation((route, params) => {
  if (navigationRef.isReady()) navigate(route, params);
}, goBack);
