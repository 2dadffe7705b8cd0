import { useFocusEffect } from '@react-navigation/native';
import { useCallback, useEffect } from 'react';

/**
 * Loads each time the screen comes to the front. When one of `inputs` changes, what was loaded is cleared first, and it
 * loads anew.
 */
export function useLoadOnFocus(load: () => unknown, clear: () => void, inputs: readonly unknown[]) {
  'use no memo'; // The compiler refuses lists of inputs that are not written out.
  useEffect(() => clear, inputs);
  useFocusEffect(useCallback(() => void load(), inputs));
}
