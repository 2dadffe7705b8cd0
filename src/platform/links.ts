import { Linking } from 'react-native';

/** Hands an address to the phone: a web page, a mail, the dialler, a map. Fails when nothing can open it. */
export async function openLink(url: string): Promise<void> {
  await Linking.openURL(url);
}

/** The address that launched the app, or null. */
export const launchLink = (): Promise<string | null> => Linking.getInitialURL();

/** Addresses that arrive while the app runs. */
export function onLink(listener: (url: string) => void): () => void {
  const subscription = Linking.addEventListener('url', ({ url }) => listener(url));
  return () => subscription.remove();
}

/** The phone's own settings page of this app. */
export const openAppSettings = (): Promise<void> => Linking.openSettings();

/** The phone's settings as a whole. */
export const openSystemSettings = (): Promise<void> => Linking.sendIntent('android.settings.SETTINGS');
