import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { isAppActive, onAppActive } from '#/platform/appState';
import { createReading } from '../reading';
import { readSafety, type SafetyCardState } from './readSafety';

const REFRESH_MS = 20_000;

const idle: SafetyCardState = { kind: 'idle' };

/** Keeps the most urgent safety fact fresh for as long as the user can see it. */
export function useSafety() {
  const { token } = useAuth();
  const [reading] = useState(() => createReading<SafetyCardState>(idle));
  const { value: shown = idle } = useSyncExternalStore(reading.subscribe, reading.get);
  const [isFocused, setFocused] = useState(false);
  const [isActive, setActive] = useState(isAppActive);

  const refresh = useCallback(() => {
    if (!token) return reading.put(idle);
    void reading.load(() => readSafety(token, reading.get().value ?? idle));
  }, [reading, token]);

  useFocusEffect(
    useCallback(() => {
      setFocused(true);
      return () => setFocused(false);
    }, []),
  );
  useEffect(() => onAppActive(setActive), []);

  const isSeen = isFocused && isActive;
  useEffect(() => {
    if (!isSeen) return;
    refresh();
    const timer = setInterval(() => {
      // On a bad line an answer may take longer than this; asking again would only add to the load.
      if (!reading.get().isLoading) refresh();
    }, REFRESH_MS);
    return () => clearInterval(timer);
  }, [isSeen, reading, refresh]);

  return { shown, isSeen, refresh };
}
