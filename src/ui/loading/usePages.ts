import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { messageOf } from '#/api/http';
import { createPages, type Page } from './pages';

/**
 * A long list of the signed-in user's, whose first page is loaded each time the screen comes to the front. `loadPage`
 * gets what the last page named as `next`, null at first, and how many items are there. The list begins anew when
 * `loadPage` becomes another function; the compiler keeps the same one while the values that it uses are the same.
 */
export function usePages<Item, Next>(
  loadPage: (token: string, next: Next | null, count: number) => Promise<Page<Item, Next>>,
  idOf: (item: Item) => string,
) {
  const { token } = useAuth();
  const [pages] = useState(() => createPages<Item, Next>(idOf));
  const { error, ...state } = useSyncExternalStore(pages.subscribe, pages.get);
  const current = useRef(token);
  useEffect(() => {
    current.current = token;
  }, [token]);
  const hasSession = token !== null;

  const load = useCallback(
    async (next: Next | null, count: number) => loadPage(current.current ?? '', next, count),
    [loadPage],
  );
  const reload = useCallback(async () => {
    if (current.current !== null) await pages.reload(load);
  }, [pages, load]);

  useEffect(() => () => pages.clear(), [pages, load, hasSession]);
  useFocusEffect(
    useCallback(() => {
      if (hasSession) void reload();
    }, [reload, hasSession]),
  );

  return {
    ...state,
    error: error && messageOf(error),
    /** Nothing is known yet, and nothing has failed. */
    isFirstLoad: state.items === undefined && error === null,
    reload,
    loadMore: () => void pages.loadMore(load),
    tryAgain: () => void pages.tryAgain(load),
    /** Shows at once what an action has changed. */
    change: (update: (items: readonly Item[]) => readonly Item[]) => pages.change(update, load),
  };
}
