import { called, play, settle } from '#/testing/nativeModules';
import { playPermission, playPushToken } from '#/testing/nativeNotifications';

jest.mock('./notifications', () => ({
  registerDevice: jest.fn(async () => {}),
  unregisterDevice: jest.fn(async () => {}),
}));
jest.mock('#/platform/storage', () => ({ storage: { get: async () => null } }));

const phone = playPushToken();
const permission = playPermission();
play('NotificationsServerRegistrationModule', { getRegistrationInfoAsync: async () => null });
play('ExpoNotificationsHandlerModule', {});
play('ExpoNotificationsEmitter', {});

const { registerDevice, unregisterDevice } = require('./notifications') as Record<string, jest.Mock>;
const { onTokenRefresh, registerDeviceToken, unregisterDeviceToken } =
  require('./pushRegistration') as typeof import('./pushRegistration');

const tokensOf = (call?: jest.Mock) => call?.mock.calls.map(([, token]) => token);

test('a token is registered once, though the phone reports each reading of it, and again when it has changed', async () => {
  const stop = onTokenRefresh('access');
  await registerDeviceToken('access');
  await settle();
  expect(tokensOf(registerDevice)).toEqual(['token 1']);
  expect(called('ExpoPushTokenManager.getDevicePushTokenAsync')).toHaveLength(1);

  phone.renew('token 2');
  await settle();
  expect(tokensOf(registerDevice)).toEqual(['token 1', 'token 2']);

  // Without the permission nothing registers the phone again.
  permission.granted = false;
  await unregisterDeviceToken('access');
  phone.renew('token 3');
  await settle();
  expect(tokensOf(unregisterDevice)).toEqual(['token 2']);
  expect(registerDevice).toHaveBeenCalledTimes(2);
  stop();
});
