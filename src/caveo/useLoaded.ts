import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useRef, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { messageOf } from './messages';

/**
 * Loads something of the signed-in member each time the screen comes to the front, and forgets an answer that comes
 * after it has gone. What was there, a failure too, stays until something newer takes its place. `load` must stay the
 * same function for as long as it loads the same thing.
 */
export function useLoaded<Value>(load: (token: string) => Promise<Value>) {
  const { token } = useAuth();
  const [value, setValue] = useState<Value | null>(null);
  const [error, setError] = useState<string | null>(null);
  const [isLoading, setLoading] = useState(true);
  const lastTurn = useRef(0);

  const reload = useCallback(async () => {
    if (!token) return;
    lastTurn.current += 1;
    const turn = lastTurn.current;
    const settle = (show: () => void) => {
      if (turn !== lastTurn.current) return;
      show();
      setLoading(false);
    };
    setLoading(true);
    await load(token).then(
      (answer) =>
        settle(() => {
          setValue(() => answer);
          setError(null);
        }),
      (failure) => settle(() => setError(messageOf(failure))),
    );
  }, [token, load]);

  useFocusEffect(
    useCallback(() => {
      void reload();
      return () => {
        lastTurn.current += 1;
      };
    }, [reload]),
  );

  return { token, value, setValue, error, isLoading, reload };
}
