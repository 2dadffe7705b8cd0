const mockChat = {
  safetyNumber: async () => ({ kind: 'ok', fp: '0123456789abcdef'.repeat(4), peerKey: 'key' }),
  safetyFor: () => ({ state: 'unchecked', changes: [] }),
  markChecked: jest.fn(),
  blockPeer: jest.fn(),
};
jest.mock('../../chat/useChat', () => ({
  useChat: (read?: (chat: typeof mockChat) => unknown) => (read ? read(mockChat) : mockChat),
}));
jest.mock('@react-navigation/native', () => ({
  ...jest.requireActual('@react-navigation/native'),
  useRoute: () => ({ params: { peerId: 'theo', handle: '@theo' } }),
  useNavigation: () => ({ goBack() {}, popToTop() {} }),
}));

import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { HoldsAnswers } from '../../ui/answers';
import { ThemeProvider } from '../../ui/ThemeProvider';
import { VerifySafetyNumber } from './VerifySafetyNumber';

test('the second tap of the double one that opened the page neither vouches for anybody nor blocks them', async () => {
  jest.useFakeTimers();
  render(
    <ThemeProvider>
      <HoldsAnswers />
      <VerifySafetyNumber />
    </ThemeProvider>,
  );
  await act(() => jest.advanceTimersByTimeAsync(300));
  const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
  press("They match, it's them");
  press('Block @theo');
  expect([mockChat.markChecked, mockChat.blockPeer].flatMap(({ mock }) => mock.calls)).toEqual([]);
  await act(() => jest.advanceTimersByTimeAsync(300));
  press("They match, it's them");
  expect(mockChat.markChecked).toHaveBeenCalledWith('theo');
  jest.useRealTimers();
});
