import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { isAppActive, onAppActive } from '#/platform/appState';
import { push } from '#/platform/push';
import { createReading } from '../reading';
import { readSafety, type SafetyCardState } from './readSafety';

const REFRESH_MS = 20_000;

const idle: SafetyCardState = { kind: 'idle' };

/** Keeps the most urgent safety fact fresh for as long as the user can see it. */
export function useSafety() {
  const { token } = useAuth();
  const [reading] = useState(() => createReading<SafetyCardState>(idle));
  const { value: shown = idle } = useSyncExternalStore(reading.subscribe, reading.get);
  const isFocused = useIsFocused();
  const [isActive, setActive] = useState(isAppActive);

  const refresh = () => {
    if (!token) return reading.put(idle);
    void reading.load(() => readSafety(token, reading.get().value ?? idle));
  };
  const keepFresh = useEffectEvent(refresh);

  useEffect(() => onAppActive(setActive), []);

  const isSeen = isFocused && isActive;
  useEffect(() => {
    if (!isSeen) return;
    keepFresh();
    const timer = setInterval(() => {
      // On a bad line an answer may take longer than this; asking again would only add to the load.
      if (!reading.get().isLoading) keepFresh();
    }, REFRESH_MS);
    const stop = push.onReceived(({ type }) => {
      if (type === 'alarm_update') keepFresh();
    });
    return () => {
      clearInterval(timer);
      stop();
    };
  }, [isSeen, reading]);

  return { shown, isSeen, refresh };
}
