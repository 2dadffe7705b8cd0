import { useFocusEffect } from '@react-navigation/native';
import { useCallback } from 'react';
import { secureScreen } from '#/platform/native/secureScreen';

/** Says, each time the screen comes to the front, whether screenshots of it are kept out. */
export function useSecureScreen(isSecure: boolean) {
  // The identity is the behaviour: a new function would set the flag again at every drawing.
  useFocusEffect(useCallback(() => void secureScreen.setSecure?.(isSecure), [isSecure]));
}
