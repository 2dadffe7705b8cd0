import { push } from '#/platform/push';
import { APP_VERSION } from '#/version';
import { registerDevice, unregisterDevice } from './notifications';

export const hasNotificationPermission = () => push.hasPermission().catch(() => false);
export const requestNotificationPermission = () => push.requestPermission().catch(() => false);

const currentToken = () => push.token().catch(() => null);

/** Tells the main back end where pushes reach this phone. Never fails: the next token change tries again. */
export async function registerDeviceToken(accessToken: string): Promise<void> {
  const token = await currentToken();
  if (token) await registerDevice(accessToken, token, APP_VERSION).catch(() => {});
}

export async function unregisterDeviceToken(accessToken: string): Promise<void> {
  const token = await currentToken();
  if (token) await unregisterDevice(accessToken, token).catch(() => {});
}

export const onTokenRefresh = (accessToken: string) => push.onTokenRenewed(() => void registerDeviceToken(accessToken));
