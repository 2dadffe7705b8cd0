import { fireEvent, render, screen } from '@testing-library/react-native';
import { Avatar } from './Avatar';

test('a photo that cannot be loaded gives way to the initial, until there is another one', () => {
  const { rerender } = render(<Avatar name="Noor" photoUrl="https://photos.example/1" />);
  const initial = () => screen.queryByText('N', { includeHiddenElements: true });
  fireEvent(screen.getByRole('img'), 'error');
  expect(initial()).toBeTruthy();
  rerender(<Avatar name="Noor" photoUrl="https://photos.example/2" />);
  expect(initial()).toBeNull();
});
