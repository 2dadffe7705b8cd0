import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { createReading } from './reading';

/**
 * Reads something of the signed-in user each time the page comes to the front. `read` must keep its identity, as a
 * function outside the component does.
 */
export function useReading<Value>(read: (token: string, id: string) => Promise<Value>, id = '') {
  const { token } = useAuth();
  const [reading] = useState(() => createReading<Value>());
  const state = useSyncExternalStore(reading.subscribe, reading.get);
  const reload = useCallback(
    async () => (token ? reading.load(() => read(token, id)) : undefined),
    [token, reading, read, id],
  );

  useFocusEffect(useCallback(() => void reload(), [reload]));

  return { ...state, reload, put: reading.put };
}
