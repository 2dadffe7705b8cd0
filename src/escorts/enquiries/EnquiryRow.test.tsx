import { act, render, screen } from '@testing-library/react-native';
import type { EnquiryConversation } from './client';
import { EnquiryRow } from './EnquiryRow';

test('the age of an enquiry goes on while the list stays open', async () => {
  jest.useFakeTimers();
  const last = { at: new Date(Date.now() - 2 * 3_600_000).toISOString(), snippet: 'Are you free?' };
  const ignore = () => {};
  render(
    <EnquiryRow
      conversation={{ id: 'c1', last } as EnquiryConversation}
      onOpen={ignore}
      onMore={ignore}
      onArchive={ignore}
    />,
  );
  await act(async () => {});
  expect(screen.getByText('2h')).toBeTruthy();
  act(() => jest.advanceTimersByTime(3 * 3_600_000));
  expect(screen.getByText('5h')).toBeTruthy();
  jest.useRealTimers();
});
