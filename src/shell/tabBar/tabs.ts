import type { TextKey } from '#/i18n';
import type { HomeTab, PlainRoute } from '#/navigation';
import type { IconName } from '#/ui/frame';

interface TabRow {
  tab: HomeTab;
  /** The messenger is no page of the stack. */
  route: PlainRoute | null;
  label: TextKey;
  icon: IconName;
  activeIcon: IconName;
}

export const HOME_TABS: readonly TabRow[] = [
  { tab: 'apps', route: 'Launcher', label: 'homeBar.apps', icon: 'grid-outline', activeIcon: 'grid' },
  { tab: 'shout', route: 'Shout', label: 'homeBar.shout', icon: 'megaphone-outline', activeIcon: 'megaphone' },
  {
    tab: 'messages',
    route: null,
    label: 'homeBar.messages',
    icon: 'chatbubble-ellipses-outline',
    activeIcon: 'chatbubble-ellipses',
  },
  { tab: 'thecode', route: 'TheCode', label: 'homeBar.the_code', icon: 'book-outline', activeIcon: 'book' },
  { tab: 'account', route: 'Account', label: 'homeBar.account', icon: 'person-outline', activeIcon: 'person' },
];
