import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { secureScreen } from '#/platform/native/secureScreen';
import { order } from '../order';

/** Blocks or allows screenshots each time the screen comes to the front. Below the messenger it allows none. */
export function useSecureScreen(isSecure: boolean) {
  // Needs `useCallback`: a new function would set the flag again at every render.
  useFocusEffect(
    useCallback(() => void secureScreen.setSecure?.(isSecure || order.get().layer === 'messenger'), [isSecure]),
  );
}
