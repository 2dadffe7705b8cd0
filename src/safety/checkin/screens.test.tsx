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
  const hold = jest.requireActual('#/navigation/restingFinger');
  return { stack, ...hold, useSecureScreen: () => {}, useStack: () => stack };
});
jest.mock('#/api/AuthProvider', () => ({ useAuth: () => ({ token: 'token' }) }));
jest.mock('#/ui/frame', () => {
  const { View } = jest.requireActual('react-native');
  const metrics = jest.requireActual('#/ui/frame/tabBarMetrics');
  return { ScreenContainer: View, ScreenHeader: View, ...metrics };
});
jest.mock('../circle/client', () => ({ getCircle: async () => [] }));
jest.mock('./client');

import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { ArmedScreen } from './ArmedScreen';
import { type CheckinSession, extendCheckin, getCurrentCheckin, markCheckinSafe } from './client';
import { NudgeScreen } from './NudgeScreen';

const { page } = jest.requireMock('@react-navigation/native');
const { goBack, replace } = jest.requireMock('#/navigation').stack;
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
    jest.mocked(getCurrentCheckin).mockReturnValue(new Promise((resolve) => (answer = resolve)));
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

test('a hold that completes while added time is still out says that it did not go through', async () => {
  jest.useFakeTimers();
  jest.mocked(getCurrentCheckin).mockResolvedValue(session);
  jest.mocked(extendCheckin).mockReturnValue(new Promise(() => {}));
  render(<ArmedScreen />);
  await settle();
  fireEvent(screen.getByRole('button', { name: "Hold · I'm safe" }), 'touchStart', finger);
  fireEvent.press(screen.getByRole('button', { name: '+15 min' }));
  await act(() => jest.advanceTimersByTimeAsync(2000));
  expect(markCheckinSafe).not.toHaveBeenCalled();
  screen.getByText(/You are still checked in/);
});

test('a hold on the page of a check-in that runs out meanwhile still ends it', async () => {
  jest.useFakeTimers();
  const dueSoon = { ...session, due_at: '2027-03-01T12:15:01Z' };
  jest
    .mocked(getCurrentCheckin)
    .mockResolvedValueOnce(dueSoon)
    .mockResolvedValue({ ...dueSoon, state: 'expired' });
  render(<NudgeScreen />);
  await act(() => jest.advanceTimersByTimeAsync(1500));
  screen.getByText('Time is nearly up');
  fireEvent(screen.getByRole('button', { name: "Hold · I'm safe" }), 'touchStart', finger);
  await act(() => jest.advanceTimersByTimeAsync(1900));
  screen.getByText('Time is up');
  await act(() => jest.advanceTimersByTimeAsync(100));
  expect(markCheckinSafe).toHaveBeenCalledTimes(1);
});
