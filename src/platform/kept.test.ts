import { credentials } from './credentials';
import { storage } from './storage';
import { hashOfId, readValue, sweep } from './sweep';

let mockCache: string[] = [];
jest.mock('./leftovers', () => ({
  cacheEntries: {
    names: async () => mockCache,
    remove: async (removed: string) => {
      mockCache = mockCache.filter((name) => name !== removed);
    },
  },
}));

test('a start deletes what the app has left in the cache folder, and nothing of the libraries', async () => {
  mockCache = ['ImagePicker', 'ExponentAsset-b4eb097d.ttf', 'VisionCamera_17.mp4', 'image_cache', 'sentry'];
  await sweep('u1', true).catch(() => {});
  expect(mockCache).toEqual(['ExponentAsset-b4eb097d.ttf', 'image_cache', 'sentry']);
});

test('what is not on the list does not compile', () => {
  // The type check is the test: this is never called.
  (workedOut: string) => {
    // @ts-expect-error: the list has no such value.
    storage.set('caveo_search_histories', '');
    // @ts-expect-error: the PIN belongs to a user, whose id ends the name.
    credentials.set('caveo_pin', { username: 'pin', password: '' });
    // @ts-expect-error: a name that is worked out has to show its row, too.
    storage.get(workedOut);
  };
});

test.each([
  ['theme', 'phone', undefined],
  ['themes', undefined, undefined],
  ['guide.html:en:5.9', 'phone', undefined],
  ['tc:doc:u1:a:b', 'session', 'u1'],
  // Kept by a wipe, unlike the rest of its kind.
  ['sec:u1:backupState', 'account', 'u1'],
  ['sec:u1:messages/u2/0', 'messages', 'u1'],
  ['sec:messages', 'messages', undefined],
  ['crypto.deviceId.u.1:2', 'account', 'u.1:2'],
  ['cryptoxdeviceId.u1', undefined, undefined],
])('%s is kept for: %s, user %s', (name, owner, user) => {
  expect(readValue(name)).toEqual({ owner, user: user && hashOfId(user) });
});
