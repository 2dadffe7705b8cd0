/** Routes and how to open them, for features, gates and the shell alike. Knows none of the screens. */

export { deafSecond } from './deafSecond';
export { holds } from './holds';
export { type CallLine, callLine } from './messenger/callLine';
export { MessagesTileProvider, useMessagesTile } from './messenger/MessagesTileProvider';
export type { CallPhase, InboundThread } from './messenger/overlay';
export { emergencyCard, openOutcome, routeRequests } from './openRoute';
export { COMES, FRONT, order } from './order';
export { type HomeTab, pageFacts, pageId, ROUTE_NAMES, type RouteName } from './pages';
export { afterTouches, type RestingFinger, SAFETY_HOLD_MS, watchRestingFinger } from './restingFinger';
export { navigateRoot, navigateRootWhenReady, navigationRef, replaceRoot } from './root';
export { onRouteChange } from './routeChanges';
export type { Destination, PlainRoute, RootParamList, RouteArguments } from './routeParams';
export type { RouteRequest } from './routeRequests';
export { useAppScreenshotAccess, useScreenshotAllowance } from './screenshots/useScreenshots';
export { useSecureScreen } from './screenshots/useSecureScreen';
export { codeFromShareLink, getInitialShare, onShareReceived, SHARE_LINK_BASE, shareLinkForCode } from './shareLinks';
export { areaOf, createSteadyHold } from './steadyHold';
export { useStack } from './useStack';
