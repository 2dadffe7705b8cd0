import type { ComponentProps } from 'react';
import { BottomNav } from '#/ui/kit';
import { SubAppPage } from '#/ui/parts/SubAppPage';

interface Props extends Omit<ComponentProps<typeof SubAppPage>, 'bar'> {
  /** The tab that this page is; pages further in have no bar. */
  tab?: string;
}

/** The frame of every Caveo page. */
export const CaveoPage = ({ tab, ...page }: Props) => <SubAppPage {...page} bar={tab && <BottomNav active={tab} />} />;
