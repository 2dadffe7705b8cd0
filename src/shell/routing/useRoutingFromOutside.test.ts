jest.mock('#/api/AuthProvider', () => ({ useAuth: jest.fn() }));
jest.mock('#/api/checkinNotification', () => ({
  consumePanicLaunchAction: jest.fn(async () => null),
  hideNudgeNotification: jest.fn(),
  hideSessionNotification: jest.fn(),
  showNudgeNotification: jest.fn(),
  showSessionNotification: jest.fn(),
}));
jest.mock('#/safety', () => ({
  getCurrentCheckin: jest.fn(async () => ({ id: 'c1', state: 'running' })),
  reopenFailedRaise: jest.fn(),
}));
jest.mock('#/navigation/messenger/MessagesTileProvider', () => {
  const tile = {
    open: jest.fn(),
    close: jest.fn(),
    openConversation: jest.fn(),
    openWithShareCode: jest.fn(),
    startHidden: jest.fn(),
  };
  return { useMessagesTile: () => tile };
});

import { act, renderHook } from '@testing-library/react-native';
import { useAuth } from '#/api/AuthProvider';
import { hideSessionNotification, showSessionNotification } from '#/api/checkinNotification';
import { navigationRef, openRoute, type Reach, routeRequests, useMessagesTile } from '#/navigation';
import { push } from '#/platform/push';
import { useRoutingFromOutside } from './useRoutingFromOutside';

const setToken = (token: string | null, isLoading = false) =>
  jest.mocked(useAuth).mockReturnValue({ token, isLoading } as ReturnType<typeof useAuth>);
const settle = () => act(async () => {});

test('the notification of a running check-in outlives a failure of the app, and ends with the session', async () => {
  setToken('token');
  const { unmount } = renderHook(() => useRoutingFromOutside('signedIn'));
  await settle();
  expect(showSessionNotification).toHaveBeenCalledTimes(1);
  unmount();
  expect(hideSessionNotification).not.toHaveBeenCalled();

  setToken(null);
  const { rerender } = renderHook(() => useRoutingFromOutside('nothing'));
  expect(hideSessionNotification).not.toHaveBeenCalled();
  setToken('token');
  rerender(null);
  setToken(null);
  rerender(null);
  await settle();
  expect(hideSessionNotification).toHaveBeenCalledTimes(1);
});

test('an alarm answered after its owner signed out leads nobody else to its page', async () => {
  jest.spyOn(navigationRef, 'isReady').mockReturnValue(true);
  const navigate = jest.spyOn(navigationRef, 'dispatch').mockImplementation(() => {});
  const signIn = async (token: string | null, rerender: (reach: Reach) => void) => {
    setToken(token);
    rerender(token ? 'signedIn' : 'signedOut');
    await settle();
  };
  setToken('hers');
  const { rerender } = renderHook(useRoutingFromOutside, { initialProps: 'signedIn' as Reach });
  await settle();
  jest.useFakeTimers();
  await signIn(null, rerender);
  openRoute('AlarmTruth', { alarmId: 'hers' });
  await signIn('his', rerender);
  act(() => jest.advanceTimersByTime(1000));
  expect(navigate).not.toHaveBeenCalled();

  openRoute('AlarmTruth', { alarmId: 'his' });
  act(() => jest.advanceTimersByTime(1000));
  expect(navigate).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});

test('an alarm that arrives while the app starts opens once it is known who is signed in', async () => {
  const onReceived = jest.spyOn(push, 'onReceived');
  const ask = jest.spyOn(routeRequests, 'ask');
  setToken(null, true);
  const { rerender } = renderHook(useRoutingFromOutside, { initialProps: 'nothing' as Reach });
  for (const [listener] of onReceived.mock.calls) listener({ type: 'alarm', alarm_id: 'a1' });
  expect(ask).not.toHaveBeenCalled();
  setToken('token');
  rerender('nothing');
  await settle();
  expect(ask.mock.calls).toEqual([[{ route: 'AlarmAlert', params: { alarmId: 'a1' } }]]);
});

test('a call that arrives while the app starts rings once it is known who is signed in', async () => {
  const onReceived = jest.spyOn(push, 'onReceived');
  onReceived.mockClear();
  const { startHidden } = useMessagesTile();
  setToken(null, true);
  const { rerender } = renderHook(() => useRoutingFromOutside('nothing'));
  await settle();
  for (const [listener] of onReceived.mock.calls) listener({ event_type: 'messages.incoming_call', call_id: 'c1' });
  expect(startHidden).not.toHaveBeenCalled();
  setToken('token');
  rerender(null);
  await settle();
  expect(startHidden).toHaveBeenCalledTimes(1);
});
