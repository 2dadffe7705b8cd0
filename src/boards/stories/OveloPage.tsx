import type { ReactNode } from 'react';
import logo from '#/assets/images/ovelo-icon-512.png';
import { SubAppPage } from '#/ui/parts/SubAppPage';
import { type Tab, TabRow } from '#/ui/parts/TabRow';

const TABS = [
  { route: 'Ovelo', label: 'oveloNav.feed', icon: 'newspaper-outline', activeIcon: 'newspaper' },
  { route: 'OveloCompose', label: 'oveloNav.write', icon: 'create-outline', activeIcon: 'create' },
  { route: 'OveloMyPosts', label: 'oveloNav.my_posts', icon: 'documents-outline', activeIcon: 'documents' },
  { route: 'OveloMy', label: 'oveloNav.my_ovelo', icon: 'person-outline', activeIcon: 'person' },
] as const satisfies readonly Tab[];

type TabRoute = (typeof TABS)[number]['route'];

const OveloBottomNav = ({ active }: { active: TabRoute }) => <TabRow tabs={TABS} active={active} />;

interface Props {
  title: string;
  /** The tab that this page is; pages further in have no bar. */
  tab?: TabRoute;
  onBack?: () => void;
  children: ReactNode;
}

/** The frame of every Ovelo page. */
export const OveloPage = ({ tab, ...page }: Props) => (
  <SubAppPage {...page} logo={logo} bar={tab && <OveloBottomNav active={tab} />} />
);
