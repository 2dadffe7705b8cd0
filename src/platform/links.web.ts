import { phoneSide } from './phone.web';

export async function openLink(url: string): Promise<void> {
  phoneSide.record('Linking', 'openURL', [url]);
  // Links of other kinds (tel:, mailto:, geo:) would only raise the browser's own dialogs.
  if (/^https?:/.test(url)) window.open(url, '_blank', 'noopener');
}

export const launchLink = async (): Promise<string | null> => window.phoneLaunch?.link ?? null;

export const onLink = (listener: (url: string) => void): (() => void) => phoneSide.on('link', listener);

export async function openAppSettings(): Promise<void> {
  phoneSide.record('Linking', 'openSettings', []);
}

export async function openSystemSettings(): Promise<void> {
  phoneSide.record('Linking', 'sendIntent', ['android.settings.SETTINGS']);
}
