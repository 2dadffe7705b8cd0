const mockApp = { setActive: (_: boolean) => {} };
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useIsFocused: () => true,
}));
jest.mock('#/api/AuthProvider', () => ({ useAuth: () => ({ token: 'token' }) }));
jest.mock('#/platform/appState', () => ({
  isAppActive: () => true,
  onAppActive(listener: (isActive: boolean) => void) {
    mockApp.setActive = listener;
    return () => {};
  },
}));
jest.mock('./askToBeReached');
jest.mock('./readSafety', () => ({ ...jest.requireActual('./readSafety'), readSafety: jest.fn() }));

import { act, renderHook } from '@testing-library/react-native';
import { ownAlarm } from '../alarm/ownAlarm';
import { readSafety, type SafetyCardState } from './readSafety';
import { useSafety } from './useSafety';

jest.mocked(jest.requireMock('./askToBeReached').askToBeReached).mockResolvedValue(undefined);
const alarm: SafetyCardState = { kind: 'alarm', alarmId: 'a', ownerName: null, raisedAt: 0 };

test.each<[SafetyCardState, number, SafetyCardState['kind']]>([
  [{ kind: 'idle' }, 1, 'idle'],
  // A colleague may have raised an alarm meanwhile.
  [{ kind: 'idle' }, 10, 'unknown'],
  [alarm, 10, 'alarm'],
])('%j, after %i minutes away and before the next answer: %s', async (before, minutes, kind) => {
  jest.useFakeTimers();
  jest.mocked(readSafety).mockResolvedValue(before);
  const { result, unmount } = renderHook(useSafety);
  await act(async () => {});
  act(() => mockApp.setActive(false));
  jest.setSystemTime(Date.now() + minutes * 60_000);
  jest.mocked(readSafety).mockReturnValue(new Promise(() => {}));
  act(() => mockApp.setActive(true));
  expect(result.current.shown.kind).toBe(kind);
  unmount();
  jest.useRealTimers();
});

test.each([
  [5, 'ownAlarm'],
  [60, 'alarm'],
])('a raise that failed %i minutes ago beside a colleague in danger: %s', async (minutes, kind) => {
  jest.useFakeTimers();
  jest.mocked(readSafety).mockResolvedValue(alarm);
  ownAlarm.raiseBegins();
  ownAlarm.raiseEnds();
  jest.setSystemTime(Date.now() + minutes * 60_000);
  const { result, unmount } = renderHook(useSafety);
  await act(async () => {});
  expect(result.current.shown.kind).toBe(kind);
  unmount();
  ownAlarm.clear();
  jest.useRealTimers();
});
