import { plainPage } from '#/ui/plainPage';

export { AboutKestravaScreen } from './about/AboutKestravaScreen';
export { FollowScreen } from './about/FollowScreen';
export { LegalSupportScreen } from './about/LegalSupportScreen';
export { PricingScreen } from './about/PricingScreen';
export { NotificationSettingsScreen } from './notifications/NotificationSettingsScreen';
export { NotificationsScreen } from './notifications/NotificationsScreen';
export { PreferencesScreen } from './preferences/PreferencesScreen';
export { AccountScreen } from './profile/AccountScreen';
export { ChangePasswordScreen } from './security/ChangePasswordScreen';
export { DevicesScreen } from './security/DevicesScreen';
export { SecurityScreen } from './security/SecurityScreen';
export { ShopScreen } from './shop/ShopScreen';
export { AccountComingSoonScreen } from './soon/AccountComingSoonScreen';
export { ArrangementsScreen } from './soon/ArrangementsScreen';
export { CreatorScreen } from './soon/CreatorScreen';
export { PlayroomScreen } from './soon/PlayroomScreen';
export const MessagesComingSoonScreen = plainPage('MessagesComingSoon');
