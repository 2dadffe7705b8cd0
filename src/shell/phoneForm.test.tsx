import { act, render, screen, waitFor } from '@testing-library/react-native';
import type { PlainRoute, RootParamList, RouteName } from '#/navigation';
import { startForTest } from '../../standin/testing';

const wait = (ms: number) => act(() => new Promise<void>((resolve) => setTimeout(resolve, ms)));

/** For the pages that do not open without. */
const PARAMS: { [Name in Exclude<RouteName, PlainRoute>]: RootParamList[Name] } = {
  AlarmAlert: { alarmId: 'none' },
  CaveoShareResult: { sharedText: 'Call 07700 900123' },
  DocumentCapture: { onCaptured() {} },
  EscortsThread: { conversationId: 'none', counterpartyName: 'Theo', status: 'active' },
  LivenessCapture: { onCaptured() {} },
  ReportDetail: { reportId: 'none' },
  ShoutPost: { postId: 'none' },
  ViewAllReports: { flagType: 'red' },
};

let standIn: Awaited<ReturnType<typeof startForTest>>;
beforeAll(async () => {
  standIn = await startForTest();
});
afterAll(() => standIn.server.close());

test('every page opens in the phone form of the app, too', async () => {
  const { accessToken, refreshToken, user } = await standIn.signIn('marisol');
  process.env.EXPO_PUBLIC_STAND_IN_URL = standIn.server.url;

  const { storage } = require('#/platform/storage') as typeof import('#/platform/storage');
  const credentials = require('#/api/tokenStore') as typeof import('#/api/tokenStore');
  await credentials.saveToken(accessToken);
  await credentials.saveRefreshToken(refreshToken);
  await storage.set('caveo_user', JSON.stringify(user));
  await storage.set('lang.picked', '1');
  await storage.set('kestrava_disclaimer_acceptance', JSON.stringify({ version: 99, code: 99999 }));
  await storage.set('caveo_biometric_lock_enabled', 'false');

  const { App } = require('./App') as typeof import('./App');
  const { isSessionOver } = require('#/api/client') as typeof import('#/api/client');
  const { navigateRoot, navigationRef, ROUTE_NAMES } = require('#/navigation') as typeof import('#/navigation');
  const errors = jest.spyOn(console, 'error').mockImplementation(() => {});
  // The camera pages are opened with callbacks, which the navigation warns of.
  jest.spyOn(console, 'warn').mockImplementation(() => {});
  // After a change of its letter size the phone starts a new root before it ends the old one.
  const old = render(<App />);
  await wait(500);
  render(<App />);
  await wait(500);
  old.unmount();
  await waitFor(() => expect(navigationRef.isReady()).toBe(true), { timeout: 20000 });
  expect(isSessionOver(accessToken)).toBe(false);

  const broken: string[] = [];
  let opened = 0;
  for (const route of ROUTE_NAMES) {
    errors.mockClear();
    act(() => navigateRoot(route as PlainRoute, (PARAMS as Record<string, object>)[route]));
    await wait(30);
    const crashed = screen.queryByText('Something went wrong');
    if (crashed || errors.mock.calls.length > 0) broken.push(`${route}: ${errors.mock.calls[0]}`);
    if (crashed) break;
    if (navigationRef.getCurrentRoute()?.name === route) opened += 1;
  }
  expect(broken).toEqual([]);
  // Some lead on, such as a sub-app that is under maintenance.
  expect(opened).toBeGreaterThan(ROUTE_NAMES.length - 5);
}, 400_000);
