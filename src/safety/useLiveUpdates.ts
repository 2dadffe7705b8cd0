import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { onAppActive } from '#/platform/appState';
import { push } from '#/platform/push';
import type { PushData } from '#/platform/push.types';

/** Reloads a page in front for what it would miss: a push that concerns it, and whatever came while the app was away. */
export function useLiveUpdates(reload: () => unknown, concerns: (push: PushData) => boolean) {
  useFocusEffect(
    useCallback(() => {
      const stops = [
        push.onReceived((data) => {
          if (concerns(data)) reload();
        }),
        onAppActive((isActive) => {
          if (isActive) reload();
        }),
      ];
      return () => {
        for (const stop of stops) stop();
      };
    }, [reload, concerns]),
  );
}
