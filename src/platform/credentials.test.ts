import { credentials } from './credentials';

interface Options {
  service: string;
  accessControl?: string;
}
type Check = 'fingerprint' | 'PIN of the phone';

/** What may open each entry; entries of older installs say nothing of it. */
const mockEntries = new Map<string, Check[] | undefined>();
/** What the phone's prompt offered last. */
let mockOffered: Check[] = [];

jest.mock('react-native-keychain', () => {
  const wanted = ({ accessControl }: Options): Check[] | undefined =>
    accessControl === 'BiometryAny' ? ['fingerprint'] : undefined;
  return {
    ACCESS_CONTROL: { BIOMETRY_ANY: 'BiometryAny' },
    async setGenericPassword(_username: string, _password: string, options: Options) {
      mockEntries.set(options.service, wanted(options));
      return {};
    },
    async getGenericPassword(options: Options) {
      if (!mockEntries.has(options.service)) return false;
      const stored = mockEntries.get(options.service) ?? ['fingerprint', 'PIN of the phone'];
      mockOffered = stored.filter((check) => wanted(options)?.includes(check) ?? true);
      return { username: 'gate', password: 'open' };
    },
  };
});

const GATE = 'caveo_biometric_gate';
const prompt = { title: 'Unlock', cancel: 'Use PIN' };

test.each([
  ['older', () => mockEntries.set(GATE, undefined)],
  ['new', () => credentials.set(GATE, { username: 'gate', password: 'open' }, prompt)],
])("only a fingerprint opens the app lock's %s entry", async (_, store) => {
  await store();
  expect(await credentials.get(GATE, prompt)).toEqual({ username: 'gate', password: 'open' });
  expect(mockOffered).toEqual(['fingerprint']);
});
