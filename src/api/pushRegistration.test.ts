import { called, settle } from '#/testing/nativeModules';
import { playNotifications } from '#/testing/nativeNotifications';

jest.mock('./notifications', () => ({
  registerDevice: jest.fn(async () => {}),
  unregisterDevice: jest.fn(async () => {}),
}));
jest.mock('#/platform/storage', () => ({ storage: { get: async () => null } }));

const { permission, push } = playNotifications();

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

  push.renew('token 2');
  await settle();
  expect(tokensOf(registerDevice)).toEqual(['token 1', 'token 2']);

  // Without the permission nothing registers the phone again.
  permission.granted = false;
  await unregisterDeviceToken('access');
  push.renew('token 3');
  await settle();
  expect(tokensOf(unregisterDevice)).toEqual(['token 2']);
  expect(registerDevice).toHaveBeenCalledTimes(2);
  stop();
});
