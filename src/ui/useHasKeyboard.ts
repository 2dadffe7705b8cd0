import { useSyncExternalStore } from 'react';
import { Keyboard } from 'react-native';

function subscribe(listener: () => void) {
  const shown = Keyboard.addListener('keyboardDidShow', listener);
  const hidden = Keyboard.addListener('keyboardDidHide', listener);
  return () => {
    shown?.remove();
    hidden?.remove();
  };
}

const keyboardTop = () => (Keyboard.isVisible() ? (Keyboard.metrics()?.screenY ?? null) : null);

/** Where in the window the phone's keyboard begins; null while it is down. */
export const useKeyboardTop = () => useSyncExternalStore(subscribe, keyboardTop);

/** The phone's keyboard is up: it takes half of the page. */
export const useHasKeyboard = () => useKeyboardTop() !== null;
