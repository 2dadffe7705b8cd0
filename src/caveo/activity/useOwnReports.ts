import { usePages, useReturnToApp } from '#/ui/loading';
import { type ClientReport, getMyReports } from '../client';

const REPORTS_PAGE_SIZE = 20;

/** The member's flags of one colour, page after page. */
export function useOwnReports(flagType: 'red' | 'green') {
  const pages = usePages<ClientReport, true>(
    async (token, _, count) => {
      const { reports, hasMore } = await getMyReports(token, flagType, REPORTS_PAGE_SIZE, count);
      return { items: reports, next: hasMore ? true : null };
    },
    ({ id }) => id,
  );
  useReturnToApp(pages.reload);
  return pages;
}
