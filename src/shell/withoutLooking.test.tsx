import { act, render, screen } from '@testing-library/react-native';
import { AppState } from 'react-native';
import { DEMO_PASSWORD } from '../../standin/seed';
import { createSimulatedMedia } from '../messenger/calls/testing/simulatedMedia';
import { listen, reader } from '../testing/phoneReader';

// The phone itself fades and moves things, out of sight for the script; here it has to see the end of that.
jest.mock('#/platform/animation', () => ({ nativeDriver: false }));
const mockMedia = createSimulatedMedia(async () => {});
jest.mock('../messenger/calls/callMedia', () => ({ createCallMedia: () => mockMedia.createMedia() }));

type People = typeof import('../messenger/chat/testing/people');
let world: Awaited<ReturnType<People['openWorld']>>;
let stopListening: () => void;
beforeAll(async () => {
  // The app reads the address of its back end while its modules load, so others have modules of their own.
  let people: People | undefined;
  jest.isolateModules(() => {
    people = require('../messenger/chat/testing/people');
  });
  world = await (people as People).openWorld();
  process.env.EXPO_PUBLIC_STAND_IN_URL = world.standIn.server.url;
  Object.assign(AppState, { currentState: 'active' });
  stopListening = listen();
});
afterAll(async () => {
  stopListening();
  await world.reset();
  world.close();
});

const MARISOL = 'u-marisol';

test('the app is used without looking, and each thing that happens is said once', async () => {
  const { storage } = require('#/platform/storage') as typeof import('#/platform/storage');
  await storage.set('lang.picked', '1');
  await storage.set('kestrava_disclaimer_acceptance', JSON.stringify({ version: 99, code: 99999 }));
  const { App } = require('./App') as typeof import('./App');
  render(<App />);

  // Signing in.
  await reader.press('Log in');
  expect(await reader.hear('Welcome back')).toEqual(['Welcome back']);
  await reader.type('Email address', 'marisol@example.com');
  await reader.type('Password', 'wrong');
  await reader.press('Log in');
  const refusal = 'The email address or password is not right.';
  expect(await reader.hear(refusal)).toEqual([refusal]);
  await reader.type('Password', DEMO_PASSWORD);
  await reader.press('Log in');
  await reader.type('Set a PIN', '2580');
  expect(await reader.hear('Confirm your PIN')).toEqual(['Confirm your PIN']);
  await reader.type('Confirm your PIN', '2580');

  // A check-in.
  await reader.press('Check in on me');
  expect(await reader.hear('Check in on me')).toEqual(['Check in on me']);
  await reader.press('Hold to start');
  expect(await reader.hear('Checking in')).toEqual(['Keep holding', 'Checking in']);
  // A second double tap stops it.
  await reader.press("Hold · I'm safe");
  await reader.press("Hold · I'm safe");
  const stillOn = "That did not go through. You are still checked in. Hold I'm safe again.";
  expect(await reader.hear(stillOn)).toEqual(['Keep holding', stillOn]);
  await reader.press("Hold · I'm safe");
  expect(await reader.hear('Done')).toEqual(['Keep holding', 'Done']);

  // An alarm: a second double tap does not stop it.
  await reader.choose('Apps', 'Raise the alarm now');
  expect(await reader.hear('Hold to raise the alarm Hold')).toEqual(['Check in on me', 'Hold to raise the alarm Hold']);
  await reader.press('Hold to raise the alarm');
  await reader.press('Raising the alarm');
  expect(await reader.hear('Ploy: No phone we can reach')).toEqual([
    'Raising the alarm',
    'Alert sent',
    'Noor: Not seen yet. We keep trying.',
    'Theo: Not seen yet. We keep trying.',
    'Ploy: No phone we can reach',
  ]);
  await reader.press('Hold to cancel');
  expect(await reader.hear('Done')).toEqual(['Keep holding', 'Done']);

  // A colleague's alarm.
  const noor = await act(() => world.standIn.as('noor'));
  const { alarm } = await act(async () => (await noor('POST', '/alarms', { session_id: null })).body);
  // No push arrives here: the launcher's line tells of it.
  expect(await reader.hear('Noor needs help')).toEqual(['Noor needs help']);
  await reader.press('Noor needs help');
  expect(await reader.hear('Noor needs help')).toEqual(['Noor needs help']);
  await reader.press("I'm going");
  await act(() => noor('POST', `/alarms/${alarm.id}/stand-down`));
  expect(await reader.hear('They have said they are safe.')).toEqual(["I'm going", 'They have said they are safe.']);
  await reader.press('Close');

  // A search.
  await reader.press('Caveo');
  await reader.press('I understand');
  await reader.type('Phone', '07700 900123');
  await reader.press('Search phone');
  const verdict = 'High risk: do not engage';
  expect((await reader.hear(verdict)).filter((words) => words === verdict)).toHaveLength(1);
  await reader.press('Back to Kestrava');

  // A message, and a call.
  const theo = await act(() => world.open('theo', { createCallMedia: mockMedia.createMedia }));
  await reader.press('Messages');
  await reader.find('Nothing here yet');
  const ploy = await act(() => world.open('ploy'));
  await act(async () => ploy.chat.send(MARISOL, 'Who are you?'));
  await reader.press('Block, @ploy');
  await reader.hear('Blocked');
  await act(async () => theo.chat.send(MARISOL, 'Are you home?'));
  await reader.press('@theo');
  await reader.find(/^@theo: Are you home\?, /);
  await reader.hear('@theo');
  await reader.press('Accept');
  expect(await reader.hear('Message')).toEqual(['Message']);
  await reader.type('Message', 'Yes');
  await reader.press('Send');
  await reader.find(/^You: Yes, (Sent|Delivered), /);
  await act(async () => theo.chat.send(MARISOL, 'I will call'));
  await reader.hear('@theo: I will call, ');
  // In the order of the page, and before the field to answer in.
  const page = reader.read().join('\n');
  expect(page).toMatch(/Are you home\?.*You: Yes.*I will call.*\nMessage\n/s);
  await act(async () => theo.chat.placeCall(MARISOL));
  expect(await reader.hear('Incoming call')).toEqual(['Call with @theo', 'Incoming call']);
  await reader.press('Accept');
  await reader.find('Mute, off');
  await reader.press('Mute, off');
  await reader.find('Mute, on');
  expect(reader.read().filter((words) => words.startsWith('@theo:'))).toEqual([]);
  await reader.press('End');
  expect(await reader.hear('Call ended')).toEqual(['Connecting…', 'Connected', 'Call ended']);
  // What the back ends still answer is no part of the test.
  screen.unmount();
}, 400_000);
