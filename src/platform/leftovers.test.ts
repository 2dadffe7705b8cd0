import { removeLeftovers } from './leftovers';

const mockCache = new Map<string, { name: string; delete(): void }>();
jest.mock('./phoneFiles', () => ({ cacheFolder: () => ({ list: () => [...mockCache.values()] }) }));

const FILES = ['VisionCamera_1.jpg', 'ImagePicker', 'Audio', 'http-cache', 'image_cache', 'sentry'];

test.each([
  [true, ['image_cache', 'sentry']],
  [false, ['sentry']],
])('with a session: %s, the cache keeps %j', async (isSignedIn, kept) => {
  for (const name of FILES) mockCache.set(name, { name, delete: () => mockCache.delete(name) });
  // One that is in use does not keep the others.
  mockCache.set('busy', {
    name: 'busy',
    delete() {
      mockCache.delete('busy');
      throw new Error('in use');
    },
  });
  await removeLeftovers(isSignedIn);
  expect([...mockCache.keys()]).toEqual(kept);
});
