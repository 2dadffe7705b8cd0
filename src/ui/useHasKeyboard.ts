import { useEffect, useState } from 'react';
import { Keyboard } from 'react-native';

/** The phone's keyboard is up: it takes half of the page. */
export function useHasKeyboard(): boolean {
  const [isUp, setUp] = useState(false);
  useEffect(() => {
    const shown = Keyboard.addListener('keyboardDidShow', () => setUp(true));
    const hidden = Keyboard.addListener('keyboardDidHide', () => setUp(false));
    return () => {
      shown?.remove();
      hidden?.remove();
    };
  }, []);
  return isUp;
}
