/*
 * Loads the member's reports of one colour in pages of 20 and hands the reload to
 * `useReturnToApp`.
 */
import { usePages, useReturnToApp } from '#/ui/loading';
import { getMyReports } from '../client';

const REPORTS_PAGE_SIZE = 20;

async function loadReports(token: string, _: true | null, count: number, flagType: 'red' | 'green') {
  const { reports, hasMore } = await getMyReports(token, flagType, REPORTS_PAGE_SIZE, count);
  // The position travels in `count`, used as the offset, so `next` just says whether more follows:
  // true, or null at the end.
  return { items: reports, next: hasMore || null };
}

/** The member's flags of one colour, page after page. */
export function useOwnReports(flagType: 'red' | 'green') {
  const pages = usePages(loadReports, flagType);
  useReturnToApp(pages.reload);
  return pages;
}
