import { nativeModules, play } from './nativeModules';

type Listener = (event: object) => void;

/** The push service's address of this phone. Each reading of it is reported as a new token, as on a phone. */
export function playPushToken() {
  const listeners = new Set<Listener>();
  const report = () => {
    for (const listener of listeners) listener({ devicePushToken: phone.token });
  };
  const phone = {
    token: 'token 1',
    /** The push service gives the phone another address. */
    renew(token: string) {
      phone.token = token;
      report();
    },
  };
  play('ExpoPushTokenManager', {
    getDevicePushTokenAsync: async () => {
      setTimeout(report);
      return phone.token;
    },
  });
  Object.assign(nativeModules.ExpoPushTokenManager as object, {
    addListener(_event: string, listener: Listener) {
      listeners.add(listener);
      return { remove: () => listeners.delete(listener) };
    },
  });
  return phone;
}

/** The permission to show notifications, which people may take back at any time. */
export function playPermission() {
  const permission = { granted: true, canAskAgain: true };
  play('ExpoNotificationPermissionsModule', { getPermissionsAsync: async () => permission });
  return permission;
}
