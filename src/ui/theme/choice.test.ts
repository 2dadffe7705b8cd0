import { wait } from '#/base/wait';
import { storage } from '#/platform/storage';
import { loadChoice } from './choice';

const KEYS = ['kestrava_mode', 'kestrava_background', 'kestrava_theme'] as const;

test.each([
  [
    [null, null, null],
    ['dark', 'none'],
    [null, null, null],
  ],
  [
    ['light', 'aurora', null],
    ['light', 'none'],
    ['light', 'aurora', null],
  ],
  [
    ['sepia', 'tide', null],
    ['dark', 'tide'],
    ['sepia', 'tide', null],
  ],
  // The one choice of older versions becomes two, unless there are newer ones.
  [
    [null, null, 'day'],
    ['light', 'none'],
    ['light', 'none', null],
  ],
  [
    [null, null, 'aurora'],
    ['dark', 'aurora'],
    ['dark', 'aurora', null],
  ],
  [
    [null, null, 'night'],
    ['dark', 'none'],
    ['dark', 'none', null],
  ],
  [
    ['dark', null, 'day'],
    ['dark', 'none'],
    ['dark', null, 'day'],
  ],
])('stored as %j, the look is %j', async (stored, [mode, backgroundId], after) => {
  for (const [index, key] of KEYS.entries()) {
    const value = stored[index];
    if (value) await storage.set(key, value);
    else await storage.remove(key);
  }
  expect(await loadChoice()).toEqual({ mode, backgroundId });
  await wait(0);
  expect(await Promise.all(KEYS.map((key) => storage.get(key)))).toEqual(after);
});
