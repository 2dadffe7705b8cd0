import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useState } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { messageOf } from './messages';

/**
 * Loads something of the signed-in member each time the screen comes to the front, and forgets an answer that comes
 * after it has gone. What was there stays until something newer takes its place.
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
      setError(null);
      load(token)
        .then(
          (answer) => isWanted && setValue(() => answer),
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
