import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { inBackground } from '#/base/inBackground';
import { isAppActive, onAppActive } from '#/platform/appState';
import { push } from '#/platform/push';
import { askToBeReached } from './askToBeReached';
import { safetyLine } from './safetyLine';

const REFRESH_MS = 20_000;

/** Keeps the most urgent safety fact fresh for as long as the user can see it. */
export function useSafety() {
  const { token } = useAuth();
  const shown = useSyncExternalStore(safetyLine.subscribe, safetyLine.get);
  const isFocused = useIsFocused();
  const [isActive, setActive] = useState(isAppActive);
  useEffect(() => onAppActive(setActive), []);

  const refresh = async () => {
    if (token) await safetyLine.refresh(token);
  };
  const keepFresh = useEffectEvent(refresh);
  const isSeen = isFocused && isActive;
  useEffect(() => {
    if (!isSeen) return;
    void keepFresh();
    const timer = setInterval(() => keepFresh(), REFRESH_MS);
    const stop = push.onReceived(({ type }) => void (type === 'alarm_update' && keepFresh()));
    return () => {
      clearInterval(timer);
      stop();
    };
  }, [isSeen]);

  const isCalm = isSeen && (shown.kind === 'idle' || shown.kind === 'running');
  const askOnce = useEffectEvent(async (isOver: () => boolean) => {
    await refresh();
    if (token) await askToBeReached(token, isOver);
  });
  useEffect(() => {
    if (!isCalm) return;
    let isOver = false;
    inBackground(askOnce(() => isOver));
    return () => {
      isOver = true;
    };
  }, [isCalm]);

  return { shown, isSeen, refresh };
}
