import { ignoreFailure } from '#/base/inBackground';
import { APP_VERSION } from '#/base/version';
import { push } from '#/platform/push';
import { storage } from '#/platform/storage';
import { registerDevice, unregisterDevice } from './notifications';

/** Set while the back end may still send a signed-out user's pushes to this phone. */
const STALE_KEY = 'kestrava_push_token_stale';

export const hasNotificationPermission = () => push.hasPermission().catch(() => false);
/** The user has refused so often that the system does not ask any more. */
export const isNotificationPermissionFinal = () => push.isRefusedForGood().catch(() => false);
export const requestNotificationPermission = () => push.requestPermission().catch(() => false);

const currentToken = () => push.token().catch(() => null);

const succeeds = (work: Promise<unknown>) =>
  work.then(
    () => true,
    () => false,
  );

/** The last sign-out's call of the back end. Only its end tells whether the token is stale. */
let releasing: Promise<void> = Promise.resolve();

/** Gives up a push token that the back end could not be told to forget. This needs no session. */
export async function giveUpStaleToken(): Promise<boolean> {
  await releasing;
  return giveUpIfStale();
}

async function giveUpIfStale(): Promise<boolean> {
  if (!(await storage.get(STALE_KEY).catch(() => null))) return true;
  return succeeds(push.giveUpToken().then(() => storage.remove(STALE_KEY)));
}

/** Tells the main back end where pushes reach this phone. False when that did not work; it never fails. */
export async function registerDeviceToken(accessToken: string): Promise<boolean> {
  // Otherwise this phone would go on getting the previous user's pushes.
  if (!(await giveUpStaleToken())) return false;
  const token = await currentToken();
  return token !== null && succeeds(registerDevice(accessToken, token, APP_VERSION));
}

/** Makes a call with the session's access token. */
type Ask = (call: (accessToken: string) => Promise<unknown>) => Promise<unknown>;

async function unregister(ask: Ask) {
  const token = await currentToken();
  return token === null || succeeds(ask((accessToken) => unregisterDevice(accessToken, token)));
}

export const unregisterDeviceToken = (accessToken: string) => unregister((call) => call(accessToken));

/**
 * At a sign-out: has the back end forget this phone's push token. If that fails, the token itself is given up, now or
 * later.
 */
export function releasePushToken(ask: Ask): Promise<void> {
  releasing = release(ask);
  return releasing;
}

async function release(ask: Ask) {
  await storage.set(STALE_KEY, '1').catch(ignoreFailure);
  if (await unregister(ask)) await storage.remove(STALE_KEY).catch(ignoreFailure);
  else await giveUpIfStale();
}

export const onTokenRefresh = (accessToken: string) =>
  push.onTokenRenewed(async () => {
    if (await hasNotificationPermission()) await registerDeviceToken(accessToken);
  });
