import { useState } from 'react';
import { getMyReports } from '../client';
import { messageOf } from '../messages';
import { useLoaded } from '../useLoaded';

const REPORTS_PAGE_SIZE = 20;

/** The member's flags of one colour, page after page. */
export function useOwnReports(flagType: 'red' | 'green') {
  const { token, value, setValue, error, isLoading } = useLoaded((current) =>
    getMyReports(current, flagType, REPORTS_PAGE_SIZE),
  );
  const [isLoadingMore, setLoadingMore] = useState(false);
  const [moreError, setMoreError] = useState<string | null>(null);

  async function loadMore() {
    if (!token || !value?.hasMore || isLoadingMore) return;
    setLoadingMore(true);
    setMoreError(null);
    try {
      const page = await getMyReports(token, flagType, REPORTS_PAGE_SIZE, value.reports.length);
      const known = new Set(value.reports.map(({ id }) => id));
      setValue((current) =>
        // The list may have begun anew meanwhile, and a new report moves the others on by one.
        current === value
          ? { hasMore: page.hasMore, reports: [...value.reports, ...page.reports.filter(({ id }) => !known.has(id))] }
          : current,
      );
    } catch (failure) {
      setMoreError(messageOf(failure));
    }
    setLoadingMore(false);
  }

  return { reports: value?.reports ?? [], error: error ?? moreError, isLoading, isLoadingMore, loadMore };
}
