import { useCallback, useState } from 'react';
import { getMyReports, type ReportPage } from '../client';
import { messageOf } from '../messages';
import { useLoaded } from '../useLoaded';

const REPORTS_PAGE_SIZE = 20;

/** The member's flags of one colour, page after page. */
export function useOwnReports(flagType: 'red' | 'green') {
  const first = useLoaded(useCallback((token: string) => getMyReports(token, flagType, REPORTS_PAGE_SIZE), [flagType]));
  const { token, value: list, setValue: setList } = first;
  const [isLoadingMore, setLoadingMore] = useState(false);
  /** The page after this list could not be loaded. */
  const [stopped, setStopped] = useState<{ list: ReportPage; message: string } | null>(null);
  const stop = stopped?.list === list ? stopped : null;

  async function loadMore() {
    if (!token || !list?.hasMore || isLoadingMore) return;
    setLoadingMore(true);
    setStopped(null);
    try {
      const page = await getMyReports(token, flagType, REPORTS_PAGE_SIZE, list.reports.length);
      // The list may have begun anew meanwhile.
      setList((current) => (current === list ? joined(list, page) : current));
    } catch (failure) {
      setStopped({ list, message: messageOf(failure) });
    }
    setLoadingMore(false);
  }

  return {
    reports: list?.reports ?? [],
    error: first.error ?? stop?.message ?? null,
    isLoading: first.isLoading,
    isLoadingMore,
    loadMore,
    tryAgain: first.error ? first.reload : loadMore,
  };
}

/** A report filed since then moves the others on by one: none is listed twice. */
function joined({ reports }: ReportPage, page: ReportPage): ReportPage {
  const known = new Set(reports.map(({ id }) => id));
  return { hasMore: page.hasMore, reports: [...reports, ...page.reports.filter(({ id }) => !known.has(id))] };
}
