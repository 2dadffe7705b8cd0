import type { AccessibleApp } from '#/api/launcher';
import { handoffAddress, shareRoom, tileName, tileState, tilesOf } from './rules';

const app = (fields: Partial<AccessibleApp>): AccessibleApp => ({ app_key: 'caveo', label: 'Caveo', ...fields });

test.each<[Partial<AccessibleApp>, ReturnType<typeof tileState>]>([
  [{ state: 'live' }, { tap: 'open' }],
  [{ state: 'live', owner_bypass: true }, { tap: 'open' }],
  [{ state: 'maintenance' }, { tap: 'maintenance', caption: 'launcher.under_maintenance' }],
  [
    { state: 'maintenance', owner_bypass: true },
    { tap: 'open', caption: 'launcher.in_maintenance' },
  ],
  [
    { state: 'hidden', owner_bypass: true },
    { tap: 'nothing', caption: 'launcher.in_dev' },
  ],
  [{ state: 'coming_soon' }, { tap: 'comingSoon' }],
  [{ state: 'on_the_moon' }, { tap: 'comingSoon' }],
  [{ state: null, is_live: true }, { tap: 'open' }],
  [{ is_live: false }, { tap: 'comingSoon' }],
  [{}, { tap: 'comingSoon' }],
])('a sub-app with %j', (fields, expected) => {
  expect(tileState(app(fields))).toEqual(expected);
});

test('the launcher orders its tiles itself and leaves out what it does not know', () => {
  const apps = ['shop', 'playrooms', 'caveo'].map((app_key) => app({ app_key }));
  expect(tilesOf(apps).map(({ key }) => key)).toEqual(['caveo', 'shop']);
});

test('the byline is no part of the name', () => {
  expect(['Caveo', 'Caveo by Kestrava'].map((label) => tileName(app({ label })))).toEqual(['Caveo', 'Caveo']);
});

test('a hand-off token travels encoded, after the address without its last slashes', () => {
  expect(handoffAddress('https://apps.example/x//', 'a+b/c=')).toBe('https://apps.example/x/handoff?t=a%2Bb%2Fc%3D');
  expect(handoffAddress('https://apps.example/x/')).toBe('https://apps.example/x/');
});

test.each([
  ['a usual phone', 674, 1, { lockup: 160, tour: 66 }],
  ['a low phone', 470, 1, { lockup: 118, tour: 66 }],
  ['the lowest phone', 398, 1, { lockup: 48, tour: 66 }],
  ['a low phone with large letters', 470, 1.3, {}],
])('on %s nothing is cut', (_, height, fontScale, expected) => {
  const room = shareRoom(height, fontScale, fontScale);
  expect(room).toMatchObject(expected);
  expect(room.lockup + room.grid + room.tour).toBeLessThanOrEqual(height);
});
