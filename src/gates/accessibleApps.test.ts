import type { AccessibleApp } from '#/api/launcher';

const KEY = 'kestrava_accessible_apps';
const caveo: AccessibleApp = { app_key: 'caveo', label: 'Caveo', state: 'live' };
const ovelo: AccessibleApp = { app_key: 'ovelo', label: 'Ovelo', state: 'live' };

/** The app just started on a phone that holds `stored`. */
async function start(stored?: string) {
  jest.resetModules();
  const myApps = jest.fn();
  jest.doMock('#/api/launcher', () => ({ myApps }));
  const { storage } = require('#/platform/storage') as typeof import('#/platform/storage');
  if (stored !== undefined) await storage.set(KEY, stored);
  const { accessibleApps } = require('./accessibleApps') as typeof import('./accessibleApps');
  const shown: (readonly AccessibleApp[] | null)[] = [];
  accessibleApps.subscribe(() => shown.push(accessibleApps.get().apps));
  return { myApps, storage, accessibleApps, shown };
}

test('the stored list shows first, then the answer takes its place and is stored', async () => {
  const { myApps, storage, accessibleApps, shown } = await start(JSON.stringify([caveo]));
  myApps.mockResolvedValue({ apps: [ovelo] });
  await accessibleApps.load('token');
  expect(shown).toEqual([[caveo], [ovelo]]);
  expect(JSON.parse((await storage.get(KEY)) ?? '')).toMatchObject({ apps: [ovelo] });
});

test('without a connection the stored list stays; without either the list is asked for until it comes', async () => {
  const later = await start(JSON.stringify([caveo]));
  later.myApps.mockRejectedValue(new Error('offline'));
  await later.accessibleApps.load('token');
  expect(later.accessibleApps.get()).toMatchObject({ apps: [caveo], error: 'offline' });

  jest.useFakeTimers();
  const first = await start('{"apps"');
  first.myApps.mockRejectedValueOnce(new Error('offline')).mockRejectedValueOnce(new Error('offline'));
  first.myApps.mockResolvedValue({ apps: [ovelo] });
  await first.accessibleApps.load('token');
  expect(first.accessibleApps.get()).toMatchObject({ apps: null, error: 'offline' });
  await jest.advanceTimersByTimeAsync(9000);
  jest.useRealTimers();
  expect(first.accessibleApps.get()).toMatchObject({ apps: [ovelo], error: null });
});

test('a list that cannot be stored is still the list', async () => {
  const { myApps, storage, accessibleApps } = await start(JSON.stringify([caveo]));
  jest.spyOn(storage, 'set').mockRejectedValue(new Error('disk full'));
  myApps.mockResolvedValue({ apps: [ovelo] });
  await accessibleApps.load('token');
  expect(accessibleApps.get()).toMatchObject({ apps: [ovelo], error: null });
});

test('an answer that an earlier session asked for comes too late', async () => {
  const { myApps, accessibleApps } = await start();
  let answerFirst = (_: object) => {};
  myApps.mockReturnValueOnce(new Promise((resolve) => (answerFirst = resolve)));
  myApps.mockResolvedValueOnce({ apps: [ovelo] });
  const first = accessibleApps.load('old');
  await accessibleApps.load('new');
  answerFirst({ apps: [caveo] });
  await first;
  expect(accessibleApps.get().apps).toEqual([ovelo]);
});

const tokenOf = (sub: string) => `.${btoa(JSON.stringify({ sub }))}.`;

test('who signs in again finds her list at once, another user does not', async () => {
  // Without a list, the next attempts would outlive the test.
  jest.useFakeTimers();
  const { myApps, accessibleApps } = await start(JSON.stringify({ userId: 'marisol', apps: [caveo] }));
  myApps.mockRejectedValue(new Error('offline'));
  await accessibleApps.load(tokenOf('marisol'));
  expect(accessibleApps.get().apps).toEqual([caveo]);
  await accessibleApps.load(tokenOf('noor'));
  expect(accessibleApps.get().apps).toBeNull();
});
