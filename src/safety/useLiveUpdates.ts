import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { push } from '#/platform/push';
import type { PushData } from '#/platform/push.types';
import { useReturnToApp } from '#/ui/loading';

/** Reloads a page in front for what it would miss: a push that concerns it, and whatever came while the app was away. */
export function useLiveUpdates(reload: () => unknown, concerns: (push: PushData) => boolean) {
  const isFocused = useIsFocused();
  const follow = useEffectEvent((data: PushData) => {
    if (concerns(data)) reload();
  });
  useReturnToApp(reload);
  useEffect(() => {
    if (!isFocused) return;
    const stops = [push.onReceived((data) => follow(data)), push.onOpened((data) => follow(data))];
    return () => {
      for (const stop of stops) stop();
    };
  }, [isFocused]);
}

/** Reloads a page in front again and again, for as long as `isNeeded`. */
export function useRepeatedLoad(load: () => unknown, everyMs: number, isNeeded: boolean) {
  const isFocused = useIsFocused();
  const repeat = useEffectEvent(load);
  useEffect(() => {
    if (!isFocused || !isNeeded) return;
    const timer = setInterval(() => repeat(), everyMs);
    return () => clearInterval(timer);
  }, [isFocused, isNeeded, everyMs]);
}
