import { act, renderHook } from '@testing-library/react-native';
import { ChatContext } from '../chat/ChatProvider';
import { openWorld } from '../chat/testing/people';
import { useMessageDraft } from '../ui/messageDraft';
import { useRemoval } from '../ui/useRemoval';
import { useHandle } from './useHandle';

let world: Awaited<ReturnType<typeof openWorld>>;
beforeAll(async () => {
  world = await openWorld();
});
afterEach(() => world.reset());
afterAll(() => world.close());

const stub = {
  id: 'u-theo',
  userId: 'u-theo',
  handle: 'Someone',
  initial: 'S',
  colorIndex: 0,
  preview: '',
  time: '',
  thread: [],
};

test('a conversation that is open already learns the handle, and a deleted one leaves no draft', async () => {
  const noor = await world.open('noor');
  const { result } = renderHook(
    () => ({ handle: useHandle(stub), draft: useMessageDraft('u-theo'), removal: useRemoval() }),
    { wrapper: ({ children }) => <ChatContext value={noor.engine}>{children}</ChatContext> },
  );
  expect(result.current.handle).toBe('Someone');
  act(() => noor.chat.registerPeer('u-theo', '@theo'));
  expect(result.current.handle).toBe('@theo');

  act(() => result.current.draft.set('Half a sentence'));
  expect(result.current.draft.value).toBe('Half a sentence');
  await act(async () => result.current.removal.deleteConversation('u-theo'));
  expect(result.current.draft.value).toBe('');
});
