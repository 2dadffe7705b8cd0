jest.mock('#/api/AuthProvider', () => ({ useAuth: jest.fn() }));
jest.mock('#/api/checkinNotification', () => ({
  consumePanicLaunchAction: jest.fn(async () => null),
  hideNudgeNotification: jest.fn(),
  hideSessionNotification: jest.fn(),
  showNudgeNotification: jest.fn(),
  showSessionNotification: jest.fn(),
}));
jest.mock('#/safety', () => ({
  findMissed: jest.fn(async () => []),
  getCurrentCheckin: jest.fn(async () => ({ id: 'c1', state: 'running' })),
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
import { AppState } from 'react-native';
import { useAuth } from '#/api/AuthProvider';
import { hideSessionNotification, showSessionNotification } from '#/api/checkinNotification';
import { holds, routeRequests, useMessagesTile } from '#/navigation';
import { push } from '#/platform/push';
import { findMissed } from '#/safety';
import { endLaunch } from './launch';
import { useRoutingFromOutside } from './useRoutingFromOutside';

const setToken = (token: string | null, isLoading = false) =>
  jest.mocked(useAuth).mockReturnValue({ token, isLoading } as ReturnType<typeof useAuth>);
const settle = () => act(async () => {});

test('the notification of a running check-in outlives a failure of the app, and ends with the session', async () => {
  setToken('token');
  const { unmount } = renderHook(() => useRoutingFromOutside(true));
  await settle();
  expect(showSessionNotification).toHaveBeenCalledTimes(1);
  unmount();
  expect(hideSessionNotification).not.toHaveBeenCalled();

  setToken(null);
  const { rerender } = renderHook(() => useRoutingFromOutside(false));
  expect(hideSessionNotification).not.toHaveBeenCalled();
  setToken('token');
  rerender(null);
  setToken(null);
  rerender(null);
  await settle();
  expect(hideSessionNotification).toHaveBeenCalledTimes(1);
});

test('a tapped alarm waits for the sign-in without its owner’s name, and one that arrives does not', async () => {
  const ask = jest.spyOn(routeRequests, 'ask').mockImplementation(() => {});
  const show = jest.spyOn(push, 'show');
  const listeners = { onReceived: jest.spyOn(push, 'onReceived'), onOpened: jest.spyOn(push, 'onOpened') };
  const alarm = { type: 'alarm', alarm_id: 'a1', owner_name: 'Noor' };
  const send = (how: keyof typeof listeners, data: Record<string, string>) => {
    for (const [listener] of listeners[how].mock.calls) listener(data);
    return ask.mock.calls.splice(0).map(([request]) => request.params);
  };
  setToken(null);
  const { rerender } = renderHook(() => useRoutingFromOutside(false));
  await settle();
  expect(send('onOpened', { type: 'nudge' })).toEqual([]);
  expect(send('onOpened', alarm)).toEqual([{ alarmId: 'a1' }]);
  expect(send('onReceived', alarm)).toEqual([]);
  // The app is still starting.
  setToken(null, true);
  rerender(null);
  expect(send('onReceived', alarm)).toEqual([{ alarmId: 'a1' }]);

  setToken('token');
  rerender(null);
  await settle();
  show.mockClear();
  expect(send('onReceived', alarm)).toEqual([{ alarmId: 'a1', ownerName: 'Noor' }]);
  expect(show).toHaveBeenCalledTimes(1);
  // It would give her away.
  const stop = holds.keepPagesBack();
  expect(send('onReceived', alarm)).toHaveLength(1);
  expect(show).toHaveBeenCalledTimes(1);
  stop();
  ask.mockRestore();
});

test('a page to which a lost tap was to lead opens at the start and at each return, without a sound', async () => {
  jest.mocked(findMissed).mockResolvedValue([{ route: 'AlarmAlert', params: { alarmId: 'a1' } }]);
  const ask = jest.spyOn(routeRequests, 'ask').mockImplementation(() => {});
  const show = jest.spyOn(push, 'show').mockClear();
  const listen = jest.spyOn(AppState, 'addEventListener').mockClear();
  setToken('token');
  renderHook(() => useRoutingFromOutside(false));
  await settle();
  expect(ask).toHaveBeenCalledTimes(1);
  for (const state of ['background', 'active'] as const) for (const [, tell] of listen.mock.calls) tell(state);
  await settle();
  expect(ask).toHaveBeenCalledTimes(2);
  expect(show).not.toHaveBeenCalled();
  ask.mockRestore();
  jest.mocked(findMissed).mockResolvedValue([]);
});

test('what a tap opened the app for is followed once, also after "back" has ended its page', async () => {
  const ask = jest.spyOn(routeRequests, 'ask').mockImplementation(() => {});
  const launchData = jest.spyOn(push, 'launchData');
  setToken('token');
  for (const alarmId of ['a1', 'a2']) {
    endLaunch();
    launchData.mockResolvedValue({ type: 'alarm', alarm_id: alarmId });
    // The second time the root is drawn anew.
    for (const asked of [[{ alarmId }], []]) {
      const { unmount } = renderHook(() => useRoutingFromOutside(false));
      await settle();
      expect(ask.mock.calls.splice(0).map(([request]) => request.params)).toEqual(asked);
      unmount();
    }
  }
  ask.mockRestore();
  launchData.mockRestore();
});

test('a call that arrives while the app starts rings once it is known who is signed in', async () => {
  const onReceived = jest.spyOn(push, 'onReceived');
  onReceived.mockClear();
  const { startHidden } = useMessagesTile();
  setToken(null, true);
  const { rerender } = renderHook(() => useRoutingFromOutside(false));
  await settle();
  for (const [listener] of onReceived.mock.calls) listener({ event_type: 'messages.incoming_call', call_id: 'c1' });
  expect(startHidden).not.toHaveBeenCalled();
  setToken('token');
  rerender(null);
  await settle();
  expect(startHidden).toHaveBeenCalledTimes(1);
});
