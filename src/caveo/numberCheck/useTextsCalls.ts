import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { type ContactCheckRow, checkRecentContacts } from '../lookup';

interface Check {
  /** null until a check has succeeded. */
  rows: ContactCheckRow[] | null;
  hasFailed: boolean;
  /** When a check last succeeded. */
  checkedAt: number | null;
}

/** Checks the recent texts and calls each time the page comes to the front, and when the list is pulled down. */
export function useTextsCalls() {
  const [check, setCheck] = useState<Check>({ rows: null, hasFailed: false, checkedAt: null });
  const [isRefreshing, setRefreshing] = useState(false);

  const run = useCallback(async () => {
    setCheck((current) => ({ ...current, hasFailed: false }));
    try {
      const { rows } = await checkRecentContacts();
      setCheck({ rows, hasFailed: false, checkedAt: Date.now() });
    } catch {
      setCheck((current) => ({ ...current, rows: null, hasFailed: true }));
    }
  }, []);

  useFocusEffect(
    useCallback(() => {
      setCheck((current) => ({ ...current, rows: null }));
      void run();
    }, [run]),
  );

  return {
    ...check,
    tryAgain: run,
    isRefreshing,
    /** Leaves the list as it is until there is a newer one. */
    async refresh() {
      setRefreshing(true);
      await run();
      setRefreshing(false);
    },
  };
}
