/** What the sub-apps use of the shell. The root and the navigator are not among it: they use the sub-apps. */
export { FlagGlyph, GUIDE_LANGUAGES, guideLanguage } from './gates/guideLanguages';
export { useUpdate } from './gates/UpdateProvider';
export { useWelcomeCodes } from './gates/WelcomeCodesProvider';
export { WelcomeGate } from './gates/WelcomeGate';
export { WELCOME_CODES } from './gates/welcomeCodes';
export { useMaintenanceGate } from './launcher/useMaintenanceGate';
export { useMessagesTile } from './messenger/MessagesTileProvider';
export type { InboundThread } from './messenger/overlay';
export { navigateRoot, navigateRootWhenReady, navigationRef } from './navigation';
export { getPresenceDeviceId } from './push/presence';
export { useReadingView } from './readingView';
export type { RouteName } from './routeNames';
export type { RootParamList } from './routeParams';
export { openEmergencyCard, openRoute } from './routing/openRoute';
export { useSecureScreen } from './screenshots/useSecureScreen';
export { codeFromShareLink, shareLinkForCode } from './shareLinks';
export { useStack } from './useStack';
