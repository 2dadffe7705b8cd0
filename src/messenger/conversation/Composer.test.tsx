import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { ThemeProvider } from '../ui/ThemeProvider';
import { Composer } from './Composer';

jest.mock('./voice/useIsInFront', () => ({ useIsInFront: () => true }));

test('letters that reach a busy phone together with the press are sent, too', async () => {
  const onSend = jest.fn();
  const nothing = () => {};
  const attachments = { isOneTime: false, setOneTime: nothing, setSheetOpen: nothing } as never;
  const timer = { label: null, onPress: nothing };
  render(
    <ThemeProvider>
      <Composer thread="u-theo" placeholder="Message" onSend={onSend} attachments={attachments} timer={timer} />
    </ThemeProvider>,
  );
  const field = screen.getByLabelText('Message');
  await act(async () => fireEvent.changeText(field, 'Flat 1'));
  act(() => {
    fireEvent.changeText(field, 'Flat 14');
    fireEvent(field, 'submitEditing');
  });
  expect(onSend.mock.calls).toEqual([['Flat 14']]);
});
