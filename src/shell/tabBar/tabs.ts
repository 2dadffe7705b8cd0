import type { TextKey } from '#/i18n';
import type { HomeTab, PlainRoute } from '#/navigation';
import type { IconName } from '#/ui/frame';

interface TabRow {
  tab: HomeTab;
  /** The messenger is no page of the stack. */
  route: PlainRoute | null;
  label: TextKey;
  icon: IconName;
}

export const HOME_TABS: readonly TabRow[] = [
  { tab: 'apps', route: 'Launcher', label: 'homeBar.apps', icon: 'grid-outline' },
  { tab: 'shout', route: 'Shout', label: 'homeBar.shout', icon: 'megaphone-outline' },
  {
    tab: 'messages',
    route: null,
    label: 'homeBar.messages',
    icon: 'chatbubble-ellipses-outline',
  },
  { tab: 'thecode', route: 'TheCode', label: 'homeBar.the_code', icon: 'book-outline' },
  { tab: 'account', route: 'Account', label: 'homeBar.account', icon: 'person-outline' },
];
