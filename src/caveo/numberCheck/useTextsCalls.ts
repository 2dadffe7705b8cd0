import { useState } from 'react';
import { useLoaded } from '#/ui/loading';
import { checkRecentContacts } from '../lookup';

async function checkNow() {
  const { rows } = await checkRecentContacts();
  return { rows, checkedAt: Date.now() };
}

/** Checks the recent texts and calls each time the page comes to the front, and when the list is pulled down. */
export function useTextsCalls() {
  const { value, hasFailed, isLoading, reload } = useLoaded(checkNow);
  const [isRefreshing, setRefreshing] = useState(false);
  const isOutdated = hasFailed || (isLoading && !isRefreshing);

  return {
    /** Missing while it is not known how things stand. */
    rows: isOutdated ? undefined : value?.rows,
    hasFailed: hasFailed && !isLoading,
    /** When a check last succeeded. */
    checkedAt: value?.checkedAt,
    tryAgain: reload,
    isRefreshing,
    /** Leaves the list as it is until there is a newer one. */
    async refresh() {
      setRefreshing(true);
      await reload();
      setRefreshing(false);
    },
  };
}
