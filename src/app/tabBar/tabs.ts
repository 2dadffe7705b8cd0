import type { TextKey } from '#/i18n';
import type { IconName } from '#/ui/frame';
import type { RouteName } from '../routeNames';

export type HomeTab = 'apps' | 'shout' | 'messages' | 'thecode' | 'account';

interface TabRow {
  tab: HomeTab;
  /** The messenger is no page of the stack. */
  route: RouteName | null;
  label: TextKey;
  icon: IconName;
}

export const HOME_TABS: readonly TabRow[] = [
  { tab: 'apps', route: 'Launcher', label: 'homeBar.apps', icon: 'grid-outline' },
  { tab: 'shout', route: 'Shout', label: 'homeBar.shout', icon: 'megaphone-outline' },
  { tab: 'messages', route: null, label: 'homeBar.messages', icon: 'chatbubble-ellipses-outline' },
  { tab: 'thecode', route: 'TheCode', label: 'homeBar.the_code', icon: 'book-outline' },
  { tab: 'account', route: 'Account', label: 'homeBar.account', icon: 'person-outline' },
];

/** The tab that a page belongs to. Over any other page the bar is not drawn. */
export const ROUTE_TAB: Partial<Record<RouteName, HomeTab>> = {
  Launcher: 'apps',
  Shout: 'shout',
  TheCode: 'thecode',
  Account: 'account',
  Preferences: 'account',
  Pricing: 'account',
  Security: 'account',
  ChangePassword: 'account',
  LegalSupport: 'account',
  AccountComingSoon: 'account',
  AboutKestrava: 'account',
  Devices: 'account',
  Playroom: 'account',
  FollowKestrava: 'account',
  Notifications: 'account',
  NotificationSettings: 'account',
  UserGuide: 'account',
  FullGuide: 'account',
};
