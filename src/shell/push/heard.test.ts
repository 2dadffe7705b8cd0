const mockSilence = { isOn: false, tell: () => {} };
const mockFront = { page: undefined as object | undefined, kept: [] as object[] };
jest.mock('#/navigation', () => ({
  deafSecond: { get: () => false },
  front: { page: () => mockFront.page },
  isSamePage: jest.requireActual('#/navigation/pages').isSamePage,
  routeRequests: { getKept: () => mockFront.kept },
  silence: {
    isOn: () => mockSilence.isOn,
    subscribe: (listener: () => void) => {
      mockSilence.tell = listener;
      return () => {};
    },
  },
}));

import { createHeard } from './heard';

const alarm = (alarmId: string) => ({ route: 'AlarmAlert', params: { alarmId } }) as const;

function setUp() {
  const log: string[] = [];
  const heard = createHeard();
  heard.start();
  const arrive = (alarmId: string) =>
    heard.arrive({
      page: alarm(alarmId),
      show: () => void log.push(`show ${alarmId}`),
      hide: () => void log.push(`hide ${alarmId}`),
    });
  return { heard, arrive, happened: () => log.splice(0) };
}

test('an alarm is heard at once, until its own page is touched or it is over', () => {
  const { heard, arrive, happened } = setUp();
  for (const id of ['one', 'two']) arrive(id);
  expect(happened()).toEqual(['show one', 'show two']);
  mockFront.page = { route: 'Launcher' };
  heard.touch();
  mockFront.page = alarm('two');
  heard.touch();
  heard.touch();
  expect(happened()).toEqual(['hide two']);
  heard.end(alarm('one'));
  expect(happened()).toEqual(['hide one']);
});

test('during a silence nothing is heard, and after it only what still waits', () => {
  const { heard, arrive, happened } = setUp();
  mockSilence.isOn = true;
  for (const id of ['over', 'opened', 'waiting']) arrive(id);
  heard.end(alarm('over'));
  mockFront.kept = [alarm('waiting')];
  mockSilence.tell();
  expect(happened()).toEqual([]);
  mockSilence.isOn = false;
  mockSilence.tell();
  mockSilence.tell();
  expect(happened()).toEqual(['show waiting']);
});
