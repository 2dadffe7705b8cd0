jest.mock('./notifications', () => ({ reportPresence: jest.fn() }));

import { storage } from '#/platform/storage';
import * as notifications from './notifications';
import { createPresenceReporter, getPresenceDeviceId } from './presence';

const reportPresence = jest.mocked(notifications.reportPresence);
beforeEach(() => reportPresence.mockReset().mockResolvedValue(null));

function setUp() {
  const reporter = createPresenceReporter();
  reporter.setToken('token');
  const report = (screenKey: string, foreground = true) => reporter.report({ screenKey, foreground });
  const sent = () => reportPresence.mock.calls.map(([, , screenKey, foreground]) => [screenKey, foreground]);
  return { reporter, report, sent };
}

test('reports what is in front, and never the same twice in a row', async () => {
  const { report, sent } = setUp();
  await report('parent:unknown');
  await report('parent:Launcher');
  await report('ovelo:mine');
  await report('ovelo:mine', false);
  await report('ovelo:mine', true);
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
  await report('parent:Launcher');
  await report('parent:Launcher');
  await report('parent:Launcher');
  expect(sent()).toHaveLength(2);
});

test('a token renewed on the way carries the report; a session that ended drops it', async () => {
  const { reporter, report } = setUp();
  const first = report('parent:Launcher');
  reporter.setToken('renewed');
  await first;
  expect(reportPresence.mock.lastCall?.[0]).toBe('renewed');

  const second = report('parent:Account');
  reporter.setToken(null);
  await second;
  await report('parent:Account');
  expect(reportPresence).toHaveBeenCalledTimes(1);
});

test('the installation keeps its name', async () => {
  const id = await getPresenceDeviceId();
  expect(id).toMatch(/^d_[0-9a-z]+_[0-9a-z]{1,8}$/);
  expect(await storage.get('presenceDeviceId')).toBe(id);
});
