jest.mock('@expo/vector-icons/Ionicons', () => 'Ionicons');
jest.mock('../gates/UpdateProvider', () => ({
  useUpdate: () => ({ release: { apkUrl: 'https://kestrava.example' } }),
}));

import { fireEvent, render, screen } from '@testing-library/react-native';
import { routeRequests } from '#/navigation';
import { ForcedUpdate } from './ForcedUpdate';

test('behind a forced update a screen reader offers what others hold for', () => {
  render(<ForcedUpdate />);
  const button = screen.getByRole('button', { name: 'Update now' });
  expect(button.props.accessibilityActions).toEqual([{ name: 'hold', label: 'Raise the alarm now' }]);
  fireEvent(button, 'accessibilityAction', { nativeEvent: { actionName: 'hold' } });
  expect(routeRequests.getKept()).toMatchObject([{ route: 'AlarmCountdown' }]);
});
