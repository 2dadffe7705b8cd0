import { settle } from '#/testing/nativeModules';
import { playNotifications } from '#/testing/nativeNotifications';
import { until } from '#/testing/until';

type Task = (event: { data: object }) => Promise<void>;
let mockTask: Task = async () => {};
jest.mock('expo-task-manager', () => ({ defineTask: (_name: string, task: Task) => (mockTask = task) }));
let mockIsActive = false;
const mockStored = new Map<string, string>();
jest.mock('./storage', () => ({
  storage: {
    get: async (key: string) => mockStored.get(key) ?? null,
    set: async (key: string, value: string) => void mockStored.set(key, value),
  },
}));
jest.mock('./appState', () => ({ isAppActive: () => mockIsActive, onAppActive: () => () => {} }));

const phone = playNotifications();

// An install whose alarms came quietly.
phone.channels.set('alarms', {});

const { push } = require('./push') as typeof import('./push');
const { incomingCall } = require('./native/libraries/incomingCall') as typeof import('./native/libraries/incomingCall');
const handler = jest.fn(async () => {});

test('the channels are there after the first start, before any push, and alarms are heard like an alarm clock', async () => {
  push.handleInBackground(handler);
  await settle();
  expect([...phone.channels.keys()]).toEqual(['alarms.2', 'nudge', 'call', 'ongoing-call', 'checkin', 'general']);
  expect(phone.channels.get('alarms.2')).toMatchObject({
    importance: 7,
    sound: 'alarm.wav',
    audioAttributes: { usage: 4 },
    vibrationPattern: expect.any(Array),
  });
  await push.show({ title: 'Marisol needs help', body: '', data: { alarm_id: 'a1' } });
  expect(phone.shown.get('alarm a1')).toMatchObject({ channelId: 'alarms.2' });
});

test('all notifications go at once, also those that were to be shown later', async () => {
  await push.show({ title: 'Marisol needs help', body: '', data: { alarm_id: 'a1' } });
  phone.scheduled.set('nudge', { channelId: 'nudge', at: Date.now() + 60_000 });
  await push.hideAll();
  expect([phone.shown.size, phone.scheduled.size]).toEqual([0, 0]);
});

test('"Decline" takes the call away where the app was ended, and other buttons leave theirs', async () => {
  const press = (actionIdentifier: string) =>
    mockTask({ data: { actionIdentifier, notification: { request: { identifier: 'call', content: {} } } } });
  await incomingCall.showIncomingCall('c1', 'ploy');
  await press('help');
  expect(phone.shown.has('call')).toBe(true);
  await press('decline');
  expect(phone.shown.has('call')).toBe(false);
  expect(handler).not.toHaveBeenCalled();
});

test('the background takes pushes only while the app is away', async () => {
  const data = { event_type: 'messages.incoming_call', call_id: 'c1' };
  await mockTask({ data: { data } });
  mockIsActive = true;
  await mockTask({ data: { data } });
  expect(handler.mock.calls).toEqual([[data]]);
});

test('what is hidden at once does not appear after all, in front too, and the next one does', async () => {
  phone.isInFront = true;
  const alarm = { title: 'Marisol needs help', body: '', data: { alarm_id: 'a2' } };
  await push.show(alarm);
  await push.hide('a2');
  await settle();
  expect(phone.shown.has('alarm a2')).toBe(false);
  await push.show(alarm);
  await push.hideAll();
  await settle();
  expect(phone.shown.has('alarm a2')).toBe(false);
  await push.show(alarm);
  await settle();
  expect(phone.shown.has('alarm a2')).toBe(true);
  phone.isInFront = false;
});

test('an alarm that the phone gave up, because the app was busy, appears and sounds after all', async () => {
  Object.assign(phone, { isInFront: true, isBusy: true });
  await push.show({ title: 'Marisol needs help', body: 'Tap', data: { alarm_id: 'a3' } });
  await until(() => phone.shown.has('alarm a3'));
  expect(phone.shown.get('alarm a3')).toMatchObject({
    channelId: 'alarms.2',
    title: 'Marisol needs help',
    body: 'Tap',
    data: { alarm_id: 'a3', shownByApp: '1' },
  });
  phone.isInFront = false;
});

test('a push that arrives in front reaches every page once, also while the app is still starting', async () => {
  mockIsActive = true;
  const alarm = (id: string) => ({ type: 'alarm', alarm_id: id });
  // The program had not loaded: only the background task still has it.
  await mockTask({ data: { messageId: 'm1', data: alarm('a1') } });
  phone.receive('m2', alarm('a2'));
  const heard: string[][] = [[], []];
  const stops = heard.map((ids) => push.onReceived((data) => ids.push(data.alarm_id ?? '')));
  await settle();
  await mockTask({ data: { messageId: 'm2', data: alarm('a2') } });
  await mockTask({ data: { messageId: 'm3', data: alarm('a3') } });
  phone.receive('m3', alarm('a3'));
  expect(heard).toEqual([
    ['a1', 'a2', 'a3'],
    ['a1', 'a2', 'a3'],
  ]);
  for (const stop of stops) stop();
});

test('a push that has launched the app leads to its page once, whatever ends the app; its own notifications each time', async () => {
  const tap = (id: string, data: object, date = 1) => phone.answer(data, undefined, id, date);
  const starts = async () => [await push.launchData(), await push.launchData()].map((data) => data !== null);
  tap('message 1', { type: 'alarm', alarm_id: 'a1' });
  expect(await starts()).toEqual([true, false]);
  tap('message 2', { type: 'alarm', alarm_id: 'a1' });
  expect(await starts()).toEqual([true, false]);
  tap('message 2', { type: 'alarm', alarm_id: 'a1' }, 2);
  expect(await starts()).toEqual([true, false]);
  tap('alarm a1', { type: 'alarm', alarm_id: 'a1', shownByApp: '1' });
  expect(await starts()).toEqual([true, true]);
});
