jest.mock('#/api/notifications', () => ({ reportPresence: jest.fn() }));

import * as notifications from '#/api/notifications';
import { storage } from '#/platform/storage';
import { createPresenceReporter, getPresenceDeviceId, screenKeyForRoute } from './presence';

const reportPresence = jest.mocked(notifications.reportPresence);
beforeEach(() => reportPresence.mockReset().mockResolvedValue(null));

function setUp() {
  const reporter = createPresenceReporter();
  reporter.setToken('token');
  const report = (route: string | undefined, foreground = true) =>
    reporter.report({ screenKey: screenKeyForRoute(route), foreground });
  const sent = () => reportPresence.mock.calls.map(([, , screenKey, foreground]) => [screenKey, foreground]);
  return { reporter, report, sent };
}

test('reports what is in front, and never the same twice in a row', async () => {
  const { report, sent } = setUp();
  await report(undefined);
  await report('Launcher');
  await report('OveloMy');
  await report('OveloMyPosts');
  await report('OveloMyPosts', false);
  await report('OveloMyPosts', true);
  expect(sent()).toEqual([
    ['parent:unknown', true],
    ['parent:Launcher', true],
    ['ovelo:mine', true],
    ['ovelo:mine', false],
    ['ovelo:mine', true],
  ]);
});

test('a report that failed goes out again at the next event', async () => {
  const { report, sent } = setUp();
  reportPresence.mockRejectedValueOnce(new Error('offline'));
  await report('Launcher');
  await report('Launcher');
  await report('Launcher');
  expect(sent()).toHaveLength(2);
});

test('a token renewed on the way carries the report; a session that ended drops it', async () => {
  const { reporter, report } = setUp();
  const first = report('Launcher');
  reporter.setToken('renewed');
  await first;
  expect(reportPresence.mock.lastCall?.[0]).toBe('renewed');

  const second = report('Account');
  reporter.setToken(null);
  await second;
  await report('Account');
  expect(reportPresence).toHaveBeenCalledTimes(1);
});

test('the installation keeps its name', async () => {
  const id = await getPresenceDeviceId();
  expect(id).toMatch(/^d_[0-9a-z]+_[0-9a-z]{1,8}$/);
  expect(await storage.get('presenceDeviceId')).toBe(id);
});
