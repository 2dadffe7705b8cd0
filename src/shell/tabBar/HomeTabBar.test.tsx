jest.mock('@expo/vector-icons/Ionicons', () => 'Ionicons');
jest.mock('#/safety', () => ({
  raisePanicAlarm: jest.fn(async () => {}),
  useRaiseAction: jest.requireActual('../../safety/readerAction').useRaiseAction,
}));
jest.mock('#/api/AuthProvider', () => ({ useAuth: () => ({ token: 'token', user: { workingName: '' } }) }));
jest.mock('#/api/useMyAvatar', () => ({ useMyAvatar: () => ({ photoUrl: null, known: true }) }));
jest.mock('#/navigation/messenger/MessagesTileProvider', () => {
  const tile = { open: jest.fn(), unreadMessages: 100, unreadShoutAnswers: 0 };
  return { tile, useMessagesTile: () => tile };
});

import { act, fireEvent, render, screen, within } from '@testing-library/react-native';
import { type HomeTab, order, routeRequests } from '#/navigation';
import { raisePanicAlarm } from '#/safety';
import { HomeTabBar } from './HomeTabBar';

const navigation = { navigate: jest.fn(), replace: jest.fn(), popToTop: jest.fn() };
const { open } = jest.requireMock('#/navigation/messenger/MessagesTileProvider').tile;
const close = jest.fn();
order.onUncover(close);

beforeEach(() => {
  jest.clearAllMocks();
  jest.useFakeTimers();
});
afterEach(() => jest.useRealTimers());

const show = (active: HomeTab) => render(<HomeTabBar active={active} navigation={navigation} />);
const tab = (name: RegExp) => screen.getByRole('tab', { name });

test.each<[HomeTab, RegExp, jest.Mock | null, string[]]>([
  ['apps', /Shout/, navigation.navigate, ['Shout']],
  ['account', /Shout/, navigation.replace, ['Shout']],
  ['messages', /Dar Ozor/, navigation.replace, ['TheCode']],
  ['messages', /Apps/, navigation.popToTop, []],
  ['shout', /Apps/, navigation.popToTop, []],
  ['apps', /Apps/, null, []],
])('from %s to %s', (active, name, move, args) => {
  show(active);
  fireEvent.press(tab(name), { nativeEvent: {} });
  expect(Object.values(navigation).flatMap(({ mock }) => mock.calls)).toEqual(move ? [args] : []);
  if (move) expect(move).toHaveBeenCalledWith(...args);
  expect(close).toHaveBeenCalledTimes(move ? 1 : 0);
});

test('the messages tab opens the messenger, also over itself, and says what is unread', () => {
  show('messages');
  expect(tab(/Messages/)).toBeSelected();
  within(tab(/Messages/)).getByText('99+');
  fireEvent.press(tab(/Messages/), { nativeEvent: {} });
  expect(open).toHaveBeenCalledWith();
});

test('where nobody can hold, every tab has an action that leads to the alarm', () => {
  const ask = jest.spyOn(routeRequests, 'ask').mockReturnValue(undefined);
  show('apps');
  for (const each of screen.getAllByRole('tab')) {
    expect(each.props.accessibilityActions).toEqual([{ name: 'hold', label: 'Raise the alarm now' }]);
    fireEvent(each, 'accessibilityAction', { nativeEvent: { actionName: 'hold' } });
    expect(ask).toHaveBeenLastCalledWith({ route: 'AlarmPress', asked: true });
  }
  expect(raisePanicAlarm).not.toHaveBeenCalled();
});

test('a hold raises the alarm and says so, and its end presses no tab', async () => {
  show('messages');
  const touch = { nativeEvent: { changedTouches: [{ identifier: 1, pageX: 40, pageY: 800 }] } };
  fireEvent(tab(/Shout/), 'touchStart', touch);
  await act(() => jest.advanceTimersByTimeAsync(2000));
  fireEvent(tab(/Shout/), 'touchEnd', touch);
  fireEvent.press(tab(/Shout/), { nativeEvent: {} });
  expect(raisePanicAlarm).toHaveBeenCalledWith('token');
  screen.getByText('Raising the alarm');
  expect(navigation.replace).not.toHaveBeenCalled();
});
