import { plainPage } from '#/ui/plainPage';

export { AccountScreen } from './AccountScreen';
export const SecurityScreen = plainPage('Security');
export const ChangePasswordScreen = plainPage('ChangePassword');
export const LegalSupportScreen = plainPage('LegalSupport');
export const AccountComingSoonScreen = plainPage('AccountComingSoon');
export const AboutKestravaScreen = plainPage('AboutKestrava');
export const FollowScreen = plainPage('FollowKestrava');
export const PlayroomScreen = plainPage('Playroom');
export const NotificationsScreen = plainPage('Notifications');
export const NotificationSettingsScreen = plainPage('NotificationSettings');
export const DevicesScreen = plainPage('Devices');
export const ArrangementsScreen = plainPage('Arrangements');
export const CreatorScreen = plainPage('Creator');
export const ShopScreen = plainPage('Shop');
export const PricingScreen = plainPage('Pricing');
export const PreferencesScreen = plainPage('Preferences');
export const MessagesComingSoonScreen = plainPage('MessagesComingSoon');
