import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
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
  const [round, setRound] = useState(0);

  useFocusEffect(
    useCallback(() => {
      if (!token) return;
      let isWanted = true;
      setLoading(true);
      load(token)
        .then(
          (answer) => {
            if (!isWanted) return;
            setValue(() => answer);
            setError(null);
          },
          (failure) => isWanted && setError(messageOf(failure)),
        )
        .then(() => isWanted && setLoading(false));
      return () => {
        isWanted = false;
      };
    }, [token, load, round]),
  );

  return { token, value, setValue, error, isLoading, reload: () => setRound((before) => before + 1) };
}
