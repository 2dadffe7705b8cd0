interface Options {
  service: string;
  accessControl?: string;
}
type Check = 'fingerprint' | 'PIN of the phone';

/** What may open each entry; entries of older installs say nothing of it. */
const mockEntries = new Map<string, Check[] | undefined>();
/** What the phone's prompt offered last. */
let mockOffered: Check[] = [];
/** The phone makes a new key where it finds none, and that does not open what the lost one has closed. */
const mockLostKeys = new Set<string>();
const mockDisk = new Set<string>();
let mockHangs = false;
/** How many operations will fail, as they do for some seconds after the phone's start. */
let mockFailures = 0;
let mockPassword = 'open';
function mockMood() {
  if (mockFailures === 0) return;
  mockFailures -= 1;
  throw new Error('Keystore operation failed');
}

jest.mock('./phoneFiles', () => ({
  documentFolder: () => 'documents',
  phoneFolder: () => ({ create() {} }),
  phoneFile: (_folder: object, name: string) => ({
    get exists() {
      return mockDisk.has(name);
    },
    write: () => void mockDisk.add(name),
    delete: () => void mockDisk.delete(name),
  }),
}));

jest.mock('react-native-keychain', () => {
  const wanted = ({ accessControl }: Options): Check[] | undefined =>
    accessControl === 'BiometryAny' ? ['fingerprint'] : undefined;
  return {
    ACCESS_CONTROL: { BIOMETRY_ANY: 'BiometryAny' },
    async setGenericPassword(_username: string, password: string, options: Options) {
      mockMood();
      mockPassword = password;
      mockEntries.set(options.service, wanted(options));
      mockLostKeys.delete(options.service);
      return {};
    },
    async getGenericPassword(options: Options) {
      if (mockHangs || (wanted(options) && !mockIsInFront)) return new Promise(() => {});
      mockMood();
      if (!mockEntries.has(options.service)) return false;
      if (mockLostKeys.has(options.service)) {
        throw new Error('Decryption failed: Authentication tag verification failed.');
      }
      const stored = mockEntries.get(options.service) ?? ['fingerprint', 'PIN of the phone'];
      mockOffered = stored.filter((check) => wanted(options)?.includes(check) ?? true);
      return { username: 'gate', password: mockPassword };
    },
    resetGenericPassword: async ({ service }: Options) => mockEntries.delete(service),
  };
});

let mockIsInFront = true;
const mockComesToFront = new Set<(isActive: boolean) => void>();
jest.mock('./appState', () => ({
  isAppActive: () => mockIsInFront,
  onAppActive(listener: (isActive: boolean) => void) {
    mockComesToFront.add(listener);
    return () => mockComesToFront.delete(listener);
  },
}));

/** The library shows one prompt at a time, and takes one for shown that the phone has refused or lost. */
const mockPrompt = { isTaken: false, isLost: false };
jest.mock('expo-local-authentication', () => ({
  async authenticateAsync() {
    if (mockPrompt.isTaken) return { success: false, error: 'app_cancel' };
    if (mockIsInFront && !mockPrompt.isLost) return { success: true };
    mockPrompt.isTaken = true;
    return new Promise(() => {});
  },
  async cancelAuthenticate() {
    mockPrompt.isTaken = false;
  },
}));

function start() {
  let credentials = {} as typeof import('./credentials')['credentials'];
  jest.isolateModules(() => {
    credentials = require('./credentials').credentials;
  });
  return credentials;
}

const GATE = 'caveo_biometric_gate';
const prompt = { title: 'Unlock', cancel: 'Use PIN' };

test.each([
  ['older', () => mockEntries.set(GATE, undefined)],
  ['new', () => start().set(GATE, { username: 'gate', password: 'open' }, prompt)],
])("only a fingerprint opens the app lock's %s entry", async (_, store) => {
  await store();
  expect(await start().get(GATE, prompt)).toEqual({ username: 'gate', password: 'open' });
  expect(mockOffered).toEqual(['fingerprint']);
});

test('a check that is asked for while the app is away waits for it, and one that the phone has lost blocks no other', async () => {
  const credentials = start();
  mockIsInFront = false;
  const checked = credentials.confirm(prompt);
  mockEntries.set(GATE, ['fingerprint']);
  const read = credentials.get(GATE, prompt);
  await null;
  mockIsInFront = true;
  for (const listener of [...mockComesToFront]) listener(true);
  expect([await checked, await read]).toEqual([true, { username: 'gate', password: 'open' }]);
  expect(mockComesToFront.size).toBe(0);

  mockPrompt.isLost = true;
  void credentials.confirm(prompt);
  await null;
  mockPrompt.isLost = false;
  expect([await credentials.confirm(prompt), await credentials.confirm(prompt)]).toEqual([false, true]);
});

test('a store that hangs fails in the end, so that the app can start without it', async () => {
  jest.useFakeTimers();
  mockHangs = true;
  const read = start()
    .get('caveo_storage_key')
    .catch(() => 'failed');
  await jest.advanceTimersByTimeAsync(8000);
  expect(await read).toBe('failed');
  mockHangs = false;
  jest.useRealTimers();
});

test('a store that fails is asked again for some seconds, and an older value that waits undoes no newer one', async () => {
  jest.useFakeTimers();
  const credentials = start();
  const save = (password: string) => credentials.set('caveo_refresh', { username: 'refresh', password });
  mockFailures = 1;
  const older = save('older');
  await save('newer');
  await jest.advanceTimersByTimeAsync(1000);
  await older;
  mockFailures = 4;
  const read = credentials.get('caveo_refresh');
  await jest.advanceTimersByTimeAsync(4000);
  expect((await read)?.password).toBe('newer');

  // The app's start reads one entry after the other.
  mockFailures = Number.POSITIVE_INFINITY;
  const failed = expect(credentials.get('caveo_refresh')).rejects.toThrow();
  await jest.advanceTimersByTimeAsync(5000);
  await failed;
  await expect(credentials.get('caveo_refresh')).rejects.toThrow();
  mockFailures = 0;
  jest.useRealTimers();
});

test('an entry whose key is lost can be made anew from the next start on', async () => {
  const KEY = 'caveo_storage_key';
  const entry = { username: 'gate', password: 'open' };
  await start().set(KEY, entry);
  mockLostKeys.add(KEY);
  let credentials = start();
  await expect(credentials.get(KEY)).rejects.toThrow();
  await expect(credentials.get(KEY)).rejects.toThrow();

  // A failure that does not come again proves nothing.
  mockLostKeys.clear();
  expect(await start().get(KEY)).toEqual(entry);
  mockLostKeys.add(KEY);
  await expect(start().get(KEY)).rejects.toThrow();

  credentials = start();
  expect(await credentials.get(KEY)).toBeNull();
  await credentials.set(KEY, entry);
  expect(await start().get(KEY)).toEqual(entry);
  expect(mockDisk.size).toBe(0);
});
