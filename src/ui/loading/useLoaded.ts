import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useRef, useState, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { messageOf } from '#/api/http';
import { createLoaded } from './loaded';

/**
 * Loads something of the signed-in user each time the screen comes to the front. What was there stays until something
 * newer takes its place. It loads anew, and drops what it had, when `load` becomes another function: the compiler keeps
 * the same one for as long as the values that it uses are the same.
 */
export function useLoaded<Value>(load: (token: string) => Promise<Value>) {
  const { token } = useAuth();
  const [loaded] = useState(() => createLoaded<Value>());
  const { value, error, isLoading } = useSyncExternalStore(loaded.subscribe, loaded.get);
  // A renewed token is the same user's: it loads nothing by itself.
  const current = useRef(token);
  useEffect(() => {
    current.current = token;
  }, [token]);
  const hasSession = token !== null;

  const lookUp = useCallback(async () => {
    const now = current.current;
    return now === null ? undefined : loaded.load(() => load(now));
  }, [loaded, load]);
  const reload = useCallback(async () => {
    await lookUp();
  }, [lookUp]);

  useEffect(() => () => loaded.clear(), [loaded, load, hasSession]);
  useFocusEffect(
    useCallback(() => {
      if (hasSession) void reload();
    }, [reload, hasSession]),
  );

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
  };
}
