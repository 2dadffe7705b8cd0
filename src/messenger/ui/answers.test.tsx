import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { InSight } from '#/ui/reader';
import { AnswerButtons } from '../inbox/AskCard';
import { HoldsAnswers } from './answers';
import { ThemeProvider } from './ThemeProvider';

test('the second tap of a double one does not answer what lay beneath a page or a question', async () => {
  jest.useFakeTimers({ now: 1_000_000 });
  const block = jest.fn();
  const page = (isInSight: boolean) => (
    <ThemeProvider>
      <InSight value={isInSight}>
        <HoldsAnswers />
        <AnswerButtons person="@theo" yes="Accept" onYes={() => {}} no="Block" onNo={block} />
      </InSight>
    </ThemeProvider>
  );
  const { rerender } = render(page(false));
  await act(async () => {});
  rerender(page(true));
  jest.advanceTimersByTime(500);
  fireEvent.press(screen.getByText('Block'));
  expect(block).not.toHaveBeenCalled();
  jest.advanceTimersByTime(100);
  fireEvent.press(screen.getByText('Block'));
  expect(block).toHaveBeenCalledTimes(1);
  jest.useRealTimers();
});
