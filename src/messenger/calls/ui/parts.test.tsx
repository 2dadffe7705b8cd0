import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { ThemeProvider } from '../../ui/ThemeProvider';
import { Control } from './parts';

test('a double tap on "Accept" does not end the call', async () => {
  jest.useFakeTimers();
  const end = jest.fn();
  const { rerender } = render(<Control kind="accept" label="Accept" onPress={() => {}} />, { wrapper: ThemeProvider });
  await act(() => jest.advanceTimersByTimeAsync(0));
  fireEvent.press(screen.getByRole('button'));
  rerender(<Control kind="end" label="End" onPress={end} />);
  jest.advanceTimersByTime(300);
  fireEvent.press(screen.getByRole('button'));
  expect(end).not.toHaveBeenCalled();
  jest.advanceTimersByTime(600);
  fireEvent.press(screen.getByRole('button'));
  expect(end).toHaveBeenCalled();
  jest.useRealTimers();
});
