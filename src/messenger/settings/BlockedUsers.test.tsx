const mockChat = {
  blockedList: () => ['theo', 'ploy'].map((peerId) => ({ peerId, handle: `@${peerId}`, blockedAt: 0 })),
  unblock: jest.fn(async () => {}),
};
jest.mock('../chat/useChat', () => ({
  useChat: (read?: (chat: typeof mockChat) => unknown) => (read ? read(mockChat) : mockChat),
}));
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useNavigation: () => ({ goBack() {} }),
}));

import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { ThemeProvider } from '../ui/ThemeProvider';
import { BlockedUsers } from './BlockedUsers';

test('the second tap of a double one does not unblock who has moved up under the finger', async () => {
  render(
    <ThemeProvider>
      <BlockedUsers />
    </ThemeProvider>,
  );
  await act(async () => {});
  for (const name of ['Unblock @theo', 'Unblock @ploy']) fireEvent.press(screen.getByRole('button', { name }));
  expect(mockChat.unblock.mock.calls).toEqual([['theo']]);
});
