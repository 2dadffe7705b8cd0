import * as SplashScreen from 'expo-splash-screen';

SplashScreen.setOptions({ fade: true, duration: 250 });

/** Keeps the platform's own splash until `hideSplash`. Called while the program loads. */
export const keepSplash = (): void => void SplashScreen.preventAutoHideAsync().catch(() => {});

export const hideSplash = (): void => SplashScreen.hide();
