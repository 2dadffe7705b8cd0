import { useIsFocused } from '@react-navigation/native';
import { useEffect, useEffectEvent } from 'react';
import { onAppActive } from '#/platform/appState';

/** Reloads a page that is in front when the app comes back to it: nothing came in while the app was away. */
export function useReturnToApp(reload: () => unknown) {
  const isFocused = useIsFocused();
  const comeBack = useEffectEvent((isActive: boolean) => {
    if (isActive) reload();
  });
  useEffect(() => (isFocused ? onAppActive((isActive) => comeBack(isActive)) : undefined), [isFocused]);
}
