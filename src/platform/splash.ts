import * as SplashScreen from 'expo-splash-screen';
import { inBackground } from '#/base/inBackground';

SplashScreen.setOptions({ fade: true, duration: 250 });

/** Keeps the platform's own splash until `hideSplash`. Called while the program loads. */
export const keepSplash = (): void => inBackground(SplashScreen.preventAutoHideAsync());

export const hideSplash = (): void => SplashScreen.hide();
