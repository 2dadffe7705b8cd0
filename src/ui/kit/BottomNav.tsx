import { type Tab, TabRow } from '#/ui/parts/TabRow';

const TABS: readonly Tab[] = [
  { route: 'Search', label: 'caveoNav.search', icon: 'search-outline', activeIcon: 'search-outline' },
  { route: 'ReportForm', label: 'caveoNav.red_flag', icon: 'flag-outline', activeIcon: 'flag', color: 'dangerText' },
  { route: 'GreenFlagForm', label: 'caveoNav.green_flag', icon: 'flag-outline', activeIcon: 'flag', color: 'success' },
  { route: 'Profile', label: 'caveoNav.my_caveo', icon: 'person-outline', activeIcon: 'person' },
];

/** The bottom bar of the client-report screens; each draws its own. */
export const BottomNav = ({ active }: { active: string }) => <TabRow tabs={TABS} active={active} hasSmallLabels />;
