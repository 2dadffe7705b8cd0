import { act, render, screen } from '@testing-library/react-native';
import { AppState, Text } from 'react-native';
import { AuthProvider, useAuth } from './AuthProvider';

const Status = () => <Text>{useAuth().authState}</Text>;

test('shows where the sign-in stands, and nothing outside its provider', async () => {
  jest.spyOn(globalThis, 'fetch').mockResolvedValue(new Response('', { status: 401 }));
  const removed = jest.fn();
  jest.spyOn(AppState, 'addEventListener').mockReturnValue({ remove: removed });
  const { unmount } = render(
    <AuthProvider handoffToken="token">
      <Status />
    </AuthProvider>,
  );
  screen.getByText('loading');
  await act(async () => {});
  screen.getByText('signedout');
  unmount();
  expect(removed).toHaveBeenCalled();

  jest.spyOn(console, 'error').mockImplementation(() => {});
  expect(() => render(<Status />)).toThrow('useAuth must be used within an AuthProvider');
});
