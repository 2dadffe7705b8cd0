import { ToastAndroid, Vibration } from 'react-native';
import { inBackground } from '#/base/inBackground';
import { isAppActive } from './appState';
import { callService } from './native/libraries/callService';

/** A short message over whatever is on screen; it takes no input and goes by itself. */
export const toast = (text: string): void => ToastAndroid.show(text, ToastAndroid.SHORT);

/** Vibrates for so many milliseconds, or in a pattern of pauses and pulses. */
export function vibrate(pattern: number | number[]): void {
  // With the screen off, too, the phone drops what the toolkit's own call asks for.
  if (isAppActive() || !callService) Vibration.vibrate(pattern);
  else inBackground(callService.vibrate(typeof pattern === 'number' ? [0, pattern] : pattern));
}

/** Goes on vibrating in this pattern until `stopVibration`. */
export const vibrateRepeatedly = (pattern: number[]): void => Vibration.vibrate(pattern, true);

export const stopVibration = (): void => Vibration.cancel();
