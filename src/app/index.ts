/** What the sub-apps use of the shell. The root and the navigator are not among it: they use the sub-apps. */
export { navigateRoot, navigateRootWhenReady, navigationRef } from './navigation';
export type { RouteName } from './routeNames';
export type { RootParamList } from './routeParams';
export { useSecureScreen } from './useSecureScreen';
export { useStack } from './useStack';
