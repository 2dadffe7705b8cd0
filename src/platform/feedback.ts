import { ToastAndroid, Vibration } from 'react-native';

/** A short message over whatever is on screen; it takes no input and goes by itself. */
export const toast = (text: string): void => ToastAndroid.show(text, ToastAndroid.SHORT);

/** Vibrates for so many milliseconds, or in a pattern of pauses and pulses. */
export const vibrate = (pattern: number | number[]): void => Vibration.vibrate(pattern);

/** Goes on vibrating in this pattern until `stopVibration`. */
export const vibrateRepeatedly = (pattern: number[]): void => Vibration.vibrate(pattern, true);

export const stopVibration = (): void => Vibration.cancel();
