import type { Credential } from '#/platform/credentials.types';

interface Argon2Params {
  message: Uint8Array;
  nonce: Uint8Array;
  passes: number;
  memory: number;
  parallelism: number;
  tagLength: number;
}

// Native libraries that a test has no phone for. Each mock is the least that behaves like the real thing.

jest.mock('react-native-quick-crypto', () => {
  const { argon2id } = jest.requireActual('@noble/hashes/argon2.js');
  const library = {
    ...jest.requireActual('node:crypto'),
    Buffer,
    stringToBuffer: (text: string, encoding: BufferEncoding) => Uint8Array.from(Buffer.from(text, encoding)).buffer,
    bufferToString: (bytes: ArrayBuffer, encoding: BufferEncoding, start: number, end: number) =>
      Buffer.from(bytes).toString(encoding, start, end),
    argon2: (_: string, options: Argon2Params, callback: (error: Error | null, key: Uint8Array) => void) => {
      const { message, nonce, passes: t, memory: m, parallelism: p, tagLength: dkLen } = options;
      callback(null, argon2id(message, nonce, { t, m, p, dkLen }));
    },
  };
  // As in the library: no `__esModule`, and `default` is the library itself.
  return Object.assign(library, { default: library });
});

jest.mock('react-native-nitro-modules', () => ({}));

// Tests play the app's own native modules; the libraries that stand in for them have tests of their own.
jest.mock('../platform/native/libraries', () => ({ standIns: {}, standInEvents: {} }));
jest.mock('../platform/callSession', () => ({ callSession: { begin() {}, setLoudspeaker() {}, end() {} } }));

// The phone asks for less motion: no animation goes on after a test that has ended.
jest.mock('../ui/reducedMotion', () => ({ useReducedMotion: () => true }));

jest.mock('react-native-keychain', () => {
  const entries = new Map<string, Credential>();
  const service = (options?: { service?: string }) => options?.service ?? '';
  return {
    ACCESS_CONTROL: { BIOMETRY_ANY: 'BiometryAny' },
    getGenericPassword: async (options?: { service?: string }) => entries.get(service(options)) ?? false,
    setGenericPassword: async (username: string, password: string, options?: { service?: string }) => {
      entries.set(service(options), { username, password });
      return { service: service(options), storage: 'test' };
    },
    hasGenericPassword: async (options?: { service?: string }) => entries.has(service(options)),
    resetGenericPassword: async (options?: { service?: string }) => entries.delete(service(options)),
    getAllGenericPasswordServices: async () => [...entries.keys()],
    getSupportedBiometryType: async () => null,
  };
});

// By itself the library says in tests that every store exists.
jest.mock('react-native-mmkv', () => {
  const library = jest.requireActual<typeof import('react-native-mmkv')>('react-native-mmkv');
  const stores = new Set<string>();
  return {
    createMMKV(config: { id: string }) {
      stores.add(config.id);
      return library.createMMKV(config);
    },
    existsMMKV: (id: string) => stores.has(id),
    deleteMMKV: (id: string) => stores.delete(id),
  };
});

jest.mock('react-native-vision-camera', () => ({
  Camera: 'Camera',
  useCameraDevice: () => undefined,
  useCameraPermission: () => ({ hasPermission: false, requestPermission: async () => false }),
}));
jest.mock('react-native-vision-camera-barcode-scanner', () => ({}));

// Tests of pushes run the library itself, and play the phone behind it (`nativeNotifications.ts`).
jest.mock('expo-notifications', () => {
  const token = { type: 'android', data: 'test-token' };
  const tokenListeners = new Set<(token: object) => void>();
  return {
    setNotificationHandler: () => {},
    getPermissionsAsync: async () => ({ granted: false }),
    requestPermissionsAsync: async () => ({ granted: false }),
    getDevicePushTokenAsync: async () => {
      // Each reading is reported as a new token.
      setTimeout(() => {
        for (const listener of tokenListeners) listener(token);
      });
      return token;
    },
    addPushTokenListener: (listener: (token: object) => void) => {
      tokenListeners.add(listener);
      return { remove: () => tokenListeners.delete(listener) };
    },
    addNotificationReceivedListener: () => ({ remove: () => {} }),
    addNotificationResponseReceivedListener: () => ({ remove: () => {} }),
    getLastNotificationResponse: () => null,
    registerTaskAsync: async () => null,
  };
});
jest.mock('expo-task-manager', () => ({ defineTask: () => {} }));
jest.mock('expo-splash-screen', () => ({
  preventAutoHideAsync: async () => true,
  setOptions: () => {},
  hide: () => {},
}));
jest.mock('react-native-webview', () => ({ WebView: 'WebView' }));

jest.mock('@sentry/react-native', () => ({
  init: () => {},
  captureException: () => '',
  captureMessage: () => '',
  addBreadcrumb: () => {},
}));

jest.mock(
  'react-native-safe-area-context',
  () => jest.requireActual('react-native-safe-area-context/jest/mock').default,
);
