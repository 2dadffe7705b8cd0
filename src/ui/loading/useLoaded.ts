import { useCallback, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { messageOf } from '#/api/http';
import { createLoaded } from './loaded';
import { useLoadOnFocus } from './useLoadOnFocus';

/**
 * Loads something of the signed-in user each time the screen comes to the front. What was there stays until something
 * newer takes its place. What `load` needs beside the token follows it, as in `useLoaded(getReportById, reportId)`: when
 * that changes, what was there is dropped, and it loads anew.
 */
export function useLoaded<Value, Inputs extends unknown[]>(
  load: (token: string, ...inputs: Inputs) => Promise<Value>,
  ...inputs: Inputs
) {
  const { token } = useAuth();
  const [loaded] = useState(() => createLoaded<Value>());
  const { value, error, isLoading } = useSyncExternalStore(loaded.subscribe, loaded.get);
  // A renewed token is the same user's: it loads nothing by itself.
  const read = useRef<(() => Promise<Value>) | null>(null);
  useEffect(() => {
    read.current = token === null ? null : () => load(token, ...inputs);
  });

  // The same functions at each drawing: effects of the callers depend on them.
  const lookUp = useCallback(async () => (read.current ? loaded.load(read.current) : undefined), [loaded]);
  const reload = useCallback(async () => {
    await lookUp();
  }, [lookUp]);
  useLoadOnFocus(reload, loaded.clear, [token !== null, ...inputs]);

  return {
    value,
    error: error && messageOf(error),
    /** The newest load has failed: what is shown may be out of date. */
    hasFailed: error !== null,
    /** Nothing is known yet, and nothing has failed. */
    isFirstLoad: value === undefined && error === null,
    isLoading,
    reload,
    /** Loads anew, too, and resolves with what is known then; undefined after a failure. */
    lookUp,
    /** Takes what an action has answered or changed. */
    put: loaded.put,
    /** Changes what is known, if anything is. */
    change: loaded.change,
    /** Forgets what is known, and what is under way. */
    clear: loaded.clear,
  };
}
