jest.mock('@expo/vector-icons/Ionicons', () => 'Ionicons');
jest.mock('@react-navigation/native', () => {
  const page = { isFocused: true };
  const { useEffect } = jest.requireActual('react');
  return {
    page,
    useFocusEffect: (effect: () => void) =>
      useEffect(() => {
        if (page.isFocused) effect();
      }, [effect, page.isFocused]),
    useIsFocused: () => page.isFocused,
    useRoute: () => ({ key: 'page' }),
  };
});
jest.mock('#/navigation', () => {
  const { page } = jest.requireMock('@react-navigation/native');
  const navigation = { isFocused: () => page.isFocused };
  const stack = { navigate: jest.fn(), replace: jest.fn(), goBack: jest.fn(), canGoBack: () => true, navigation };
  const hold = {
    ...jest.requireActual('#/navigation/restingFinger'),
    ...jest.requireActual('#/navigation/steadyHold'),
    ...jest.requireActual('#/navigation/holds'),
    ...jest.requireActual('#/navigation/deafSecond'),
  };
  const openOutcome = jest.fn((outcome) => outcome);
  return {
    stack,
    routeRequests: { drop: jest.fn() },
    ...hold,
    ...jest.requireActual('#/navigation/messenger/callLine'),
    order: { tell() {} },
    openOutcome,
    useSecureScreen: () => {},
    useStack: () => stack,
  };
});
jest.mock('#/api/AuthProvider', () => ({ useAuth: () => ({ token: 'token' }) }));
jest.mock('#/ui/frame', () => {
  const { View } = jest.requireActual('react-native');
  const metrics = jest.requireActual('#/ui/frame/tabBarMetrics');
  return { ScreenContainer: View, ScreenHeader: View, useCrampedWindow: () => false, ...metrics };
});
jest.mock('../circle/client', () => ({ getCircle: async () => [] }));
const mockBackEnd = {
  read: jest.fn(),
  extend: jest.fn(),
  safe: jest.fn(),
  alarm: jest.fn(async () => null as unknown),
};
jest.mock('#/api/client', () => ({
  ...jest.requireActual('#/api/client'),
  async apiRequest(path: string) {
    if (path.endsWith('/safe')) return mockBackEnd.safe();
    if (path.startsWith('/alarms')) return { alarm: await mockBackEnd.alarm() };
    return path.endsWith('/extend') ? mockBackEnd.extend() : { session: await mockBackEnd.read() };
  },
}));

import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { ArmedScreen } from './ArmedScreen';
import type { CheckinSession } from './client';
import { lastCheckin } from './lastCheckin';
import { NudgeScreen } from './NudgeScreen';

const { page } = jest.requireMock('@react-navigation/native');
const { goBack, navigate, replace } = jest.requireMock('#/navigation').stack;
const { openOutcome, routeRequests } = jest.requireMock('#/navigation');
const { read, extend, safe } = mockBackEnd;
const finger = { nativeEvent: { changedTouches: [{ identifier: 1, pageX: 0, pageY: 0 }] } };
const settle = () => act(async () => {});
const session: CheckinSession = {
  id: 'c',
  state: 'running',
  client_label: '',
  address: null,
  started_at: '2027-03-01T12:00:00Z',
  due_at: '2027-03-01T13:00:00Z',
  now: '2027-03-01T12:15:00Z',
};

beforeEach(() => {
  jest.clearAllMocks();
  page.isFocused = true;
});
afterEach(() => jest.useRealTimers());

test.each([
  [ArmedScreen, replace, ['CheckinLog']],
  [NudgeScreen, goBack, []],
])(
  'a page whose check-in ended while another page was in front gives way once the user comes back',
  async (Screen, go, route) => {
    let answer = (_: CheckinSession | null) => {};
    read.mockReturnValue(new Promise((resolve) => (answer = resolve)));
    render(<Screen />);
    page.isFocused = false;
    screen.rerender(<Screen />);
    await act(async () => answer(null));
    expect(go).not.toHaveBeenCalled();
    page.isFocused = true;
    screen.rerender(<Screen />);
    await settle();
    expect(go).toHaveBeenCalledWith(...route);
  },
);

test('"I’m safe" does not wait for added time that is still out, and leads home, not back to the check-in', async () => {
  jest.useFakeTimers();
  read.mockResolvedValue(session);
  extend.mockReturnValue(new Promise(() => {}));
  safe.mockImplementation(async () => read.mockResolvedValue(null));
  render(<ArmedScreen />);
  await settle();
  fireEvent(screen.getByRole('button', { name: "Hold · I'm safe" }), 'touchStart', finger);
  fireEvent.press(screen.getByRole('button', { name: '+15 min' }));
  await act(() => jest.advanceTimersByTimeAsync(2000));
  expect(navigate).toHaveBeenCalledWith('Launcher');
  const [isDropped] = routeRequests.drop.mock.lastCall;
  expect(isDropped({ route: 'CheckinArmed' })).toBe(true);
});

test('added time that had arrived after all takes its failure back', async () => {
  read.mockResolvedValue(session);
  extend.mockRejectedValue(new Error());
  render(<ArmedScreen />);
  await settle();
  read.mockRejectedValue(new Error());
  fireEvent.press(screen.getByRole('button', { name: '+15 min' }));
  await settle();
  screen.getByText('Could not add time. Try again.');
  read.mockResolvedValue({ ...session, due_at: '2027-03-01T13:15:00Z' });
  fireEvent.press(screen.getByRole('button', { name: 'Try again' }));
  await settle();
  expect(screen.queryByText('Could not add time. Try again.')).toBeNull();
  expect(extend).toHaveBeenCalledTimes(1);
});

test('a hold on the page of a check-in that runs out meanwhile still ends it', async () => {
  jest.useFakeTimers();
  const dueSoon = { ...session, due_at: '2027-03-01T12:15:01Z' };
  read.mockResolvedValueOnce(dueSoon).mockResolvedValue({ ...dueSoon, state: 'expired' });
  render(<NudgeScreen />);
  await act(() => jest.advanceTimersByTimeAsync(1500));
  screen.getByText('Time is nearly up');
  fireEvent(screen.getByRole('button', { name: "Hold · I'm safe" }), 'touchStart', finger);
  await act(() => jest.advanceTimersByTimeAsync(1900));
  screen.getByText('Your alarm is active.');
  await act(() => jest.advanceTimersByTimeAsync(100));
  expect(safe).toHaveBeenCalledTimes(1);
});

test('"I’m safe" that comes too late to end the alarm leads to the alarm, not home', async () => {
  jest.useFakeTimers();
  read.mockResolvedValue({ ...session, state: 'expired' });
  safe.mockImplementation(async () => read.mockResolvedValue(null));
  mockBackEnd.alarm.mockResolvedValue({ id: 'a1', state: 'active' });
  render(<ArmedScreen />);
  await settle();
  fireEvent(screen.getByRole('button', { name: "Hold · I'm safe" }), 'touchStart', finger);
  await act(() => jest.advanceTimersByTimeAsync(2000));
  expect(openOutcome).toHaveBeenCalledWith({ route: 'AlarmTruth', params: { alarmId: 'a1' } }, 'page');
  expect(navigate).not.toHaveBeenCalled();
});

test('a nudge stays until it is read whether the check-in, last known as run out, goes on', async () => {
  jest.useFakeTimers();
  jest.spyOn(lastCheckin, 'get').mockReturnValueOnce({ ...session, state: 'expired' });
  let answer = (_: CheckinSession) => {};
  read.mockReturnValue(new Promise((resolve) => (answer = resolve)));
  render(<NudgeScreen />);
  await settle();
  expect(goBack).not.toHaveBeenCalled();
  await act(async () => answer(session));
  screen.getByText('Hold for two seconds.');
});

test('an alarm that is raised from a check-in’s page is tied to that check-in', async () => {
  read.mockResolvedValue(session);
  render(<ArmedScreen />);
  await settle();
  fireEvent.press(screen.getByRole('button', { name: 'Raise the alarm now' }));
  expect(navigate).toHaveBeenCalledWith('AlarmPress', { sessionId: 'c' });
});
