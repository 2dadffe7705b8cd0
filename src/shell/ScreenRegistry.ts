/** Every screen of the features under its registered name. */

export {
  AboutKestravaScreen,
  AccountComingSoonScreen,
  AccountScreen,
  ArrangementsScreen,
  ChangePasswordScreen,
  CreatorScreen,
  DevicesScreen,
  FollowScreen,
  LegalSupportScreen,
  MessagesComingSoonScreen,
  NotificationSettingsScreen,
  NotificationsScreen,
  PlayroomScreen,
  PreferencesScreen,
  PricingScreen,
  SecurityScreen,
  ShopScreen,
} from '#/account';
export {
  ComposeScreen as OveloComposeScreen,
  FeedScreen as OveloFeedScreen,
  MyOveloScreen,
  MyPostsScreen as OveloMyPostsScreen,
  OveloAboutScreen,
  OveloFaqScreen,
  ShoutComposeScreen,
  ShoutMineScreen,
  ShoutPostScreen,
  ShoutScreen,
} from '#/boards';
export {
  AboutScreen,
  FaqScreen,
  GreenFlagFormScreen,
  ProfileScreen,
  ReportDetailScreen,
  ReportFormScreen,
  SearchScreen,
  ShareResultScreen,
  TextsCallsScreen,
  ViewAllReportsScreen,
  ViewAllSearchesScreen,
} from '#/caveo';
export {
  EscortsAboutScreen,
  EscortsAboutYouScreen,
  EscortsApplicationScreen,
  EscortsAvailabilityScreen,
  EscortsBrowseScreen,
  EscortsContactScreen,
  EscortsCountsScreen,
  EscortsDistrictScreen,
  EscortsEnquiriesScreen,
  EscortsFaqScreen,
  EscortsMediaScreen,
  EscortsOfferScreen,
  EscortsPauseScreen,
  EscortsRatesScreen,
  EscortsScreen,
  EscortsSetupScreen,
  EscortsThreadScreen,
  MyEscortsScreen,
} from '#/escorts';
export { DisclaimerScreen, DobGateScreen, ForceUpdateScreen, LanguagePickerScreen } from '#/gates';
export { FullGuideScreen, TourPlayerScreen, UserGuideScreen } from '#/guide';
export { TheCodeScreen } from '#/handbook';
export { DocumentCaptureScreen, LivenessCaptureScreen, OnboardingScreen, SignupV2Screen } from '#/onboarding';
export {
  AlertScreen,
  ArmedScreen,
  CountdownScreen,
  DrillScreen,
  InvitationScreen,
  LogCheckinScreen,
  NineNineNineScreen,
  NudgeScreen,
  PressScreen,
  TruthScreen,
  YourThreeScreen,
} from '#/safety';
export { LauncherScreen } from './launcher/LauncherScreen';
