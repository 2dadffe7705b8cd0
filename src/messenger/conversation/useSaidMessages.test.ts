import { act, renderHook } from '@testing-library/react-native';
import { AccessibilityInfo } from 'react-native';
import type { ChatMessage } from '../chat/records';
import { useSaidMessages } from './useSaidMessages';

jest.mock('../ui/useMember', () => ({ useMember: () => ({ name: '@theo' }) }));

test('an own message that fails while its thread is open is said, each time', async () => {
  const write = (id: string, status: ChatMessage['status']): ChatMessage => ({
    id,
    out: true,
    text: id,
    ts: 1,
    status,
  });
  const thread = (...states: ChatMessage['status'][]) => states.map((status, index) => write(`text ${index}`, status));
  const { rerender } = renderHook((messages: ChatMessage[]) => useSaidMessages(messages), {
    initialProps: thread('failed'),
  });
  const said = jest.mocked(AccessibilityInfo.announceForAccessibility);
  const changes: [ChatMessage[], string | null][] = [
    [thread('failed', 'sending'), null],
    [thread('failed', 'failed'), 'text 1'],
    [thread('failed', 'sending'), null],
    [thread('failed', 'failed'), 'text 1'],
    [thread('sending', 'failed'), null],
    [thread('failed', 'failed'), 'text 0'],
    [thread('failed', 'failed', 'sent'), null],
  ];
  for (const [messages, text] of changes) {
    said.mockClear();
    rerender(messages);
    await act(async () => {});
    expect(said.mock.calls.flat()).toEqual(text ? [expect.stringContaining(`You: ${text}, Not sent`)] : []);
  }
});
