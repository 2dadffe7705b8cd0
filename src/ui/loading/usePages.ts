import { useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { messageOf } from '#/api/http';
import { createPages, type Page } from './pages';
import { useLoadOnFocus } from './useLoadOnFocus';

/**
 * A long list of the signed-in user's, whose first page is loaded each time the screen comes to the front. `loadPage`
 * gets what the last page named as `next`, null at first, and how many items are there. What else it needs follows it, as
 * with `useLoaded`: when that changes, the list begins anew.
 */
export function usePages<Item extends { id: string }, Next, Inputs extends unknown[] = []>(
  loadPage: (token: string, next: Next | null, count: number, ...inputs: Inputs) => Promise<Page<Item, Next>>,
  ...inputs: Inputs
) {
  const { token } = useAuth();
  const [pages] = useState(() => createPages<Item, Next>());
  const { error, ...state } = useSyncExternalStore(pages.subscribe, pages.get);
  const newest = useRef({ token, loadPage, inputs });
  useEffect(() => {
    newest.current = { token, loadPage, inputs };
  });

  const load = async (next: Next | null, count: number) => {
    const now = newest.current;
    return now.loadPage(now.token ?? '', next, count, ...now.inputs);
  };
  const reload = async () => {
    if (newest.current.token !== null) await pages.reload(load);
  };
  useLoadOnFocus(reload, pages.clear, [token !== null, ...inputs]);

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
