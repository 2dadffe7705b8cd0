import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { secureScreen } from '#/platform/native/secureScreen';

/** Blocks or allows screenshots each time the screen comes to the front. */
export function useSecureScreen(isSecure: boolean) {
  // Needs `useCallback`: a new function would set the flag again at every render.
  useFocusEffect(useCallback(() => void secureScreen.setSecure?.(isSecure), [isSecure]));
}
