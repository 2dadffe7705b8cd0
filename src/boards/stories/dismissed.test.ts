import { storage } from '#/platform/storage';
import { dismissPost, getDismissedPosts } from './dismissed';

test('stories cleared quickly one after the other all stay cleared', async () => {
  await storage.set('ovelo.dismissedPosts.v1', '{"not": "a list"}');
  expect(await getDismissedPosts()).toEqual(new Set());
  await Promise.all(['a', 'b', 'a', 'c'].map(dismissPost));
  expect(await storage.get('ovelo.dismissedPosts.v1')).toBe('["a","b","c"]');
});
