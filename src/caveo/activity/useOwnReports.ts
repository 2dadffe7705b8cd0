import { usePages } from '#/ui/loading';
import { type ClientReport, getMyReports } from '../client';

const REPORTS_PAGE_SIZE = 20;

/** The member's flags of one colour, page after page. */
export const useOwnReports = (flagType: 'red' | 'green') =>
  usePages<ClientReport, true>(
    async (token, _, count) => {
      const { reports, hasMore } = await getMyReports(token, flagType, REPORTS_PAGE_SIZE, count);
      return { items: reports, next: hasMore ? true : null };
    },
    ({ id }) => id,
  );
