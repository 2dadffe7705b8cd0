import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { type ContactCheckRow, checkRecentContacts } from '../lookup';

interface Check {
  rows: ContactCheckRow[];
  hasFailed: boolean;
  /** When a check last succeeded. */
  checkedAt: number | null;
}

/** Checks everybody who texted or called: each time the page comes to the front, and when the list is pulled down. */
export function useTextsCalls() {
  const [check, setCheck] = useState<Check>({ rows: [], hasFailed: false, checkedAt: null });
  const [isLoading, setLoading] = useState(true);
  const [isRefreshing, setRefreshing] = useState(false);

  const run = useCallback(async () => {
    setCheck((current) => ({ ...current, hasFailed: false }));
    try {
      const { rows } = await checkRecentContacts();
      setCheck({ rows, hasFailed: false, checkedAt: Date.now() });
    } catch {
      setCheck((current) => ({ ...current, rows: [], hasFailed: true }));
    }
  }, []);

  useFocusEffect(
    useCallback(() => {
      let isWanted = true;
      setLoading(true);
      void run().then(() => isWanted && setLoading(false));
      return () => {
        isWanted = false;
      };
    }, [run]),
  );

  return {
    ...check,
    isLoading,
    isRefreshing,
    async refresh() {
      setRefreshing(true);
      await run();
      setRefreshing(false);
    },
  };
}
