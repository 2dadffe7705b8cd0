import { plainPage } from '#/ui/plainPage';

export { AccountScreen } from './AccountScreen';
export { AboutKestravaScreen } from './about/AboutKestravaScreen';
export { FollowScreen } from './about/FollowScreen';
export { LegalSupportScreen } from './about/LegalSupportScreen';
export { PricingScreen } from './about/PricingScreen';
export { AccountComingSoonScreen } from './soon/AccountComingSoonScreen';
export { ArrangementsScreen } from './soon/ArrangementsScreen';
export { CreatorScreen } from './soon/CreatorScreen';
export { PlayroomScreen } from './soon/PlayroomScreen';
export const SecurityScreen = plainPage('Security');
export const ChangePasswordScreen = plainPage('ChangePassword');
export const NotificationsScreen = plainPage('Notifications');
export const NotificationSettingsScreen = plainPage('NotificationSettings');
export const DevicesScreen = plainPage('Devices');
export const ShopScreen = plainPage('Shop');
export const PreferencesScreen = plainPage('Preferences');
export const MessagesComingSoonScreen = plainPage('MessagesComingSoon');
