import { act, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { ChatContext } from './ChatProvider';
import { openWorld, until } from './testing/people';
import { useChat } from './useChat';

let world: Awaited<ReturnType<typeof openWorld>>;
beforeAll(async () => {
  world = await openWorld();
});
afterEach(() => world.reset());
afterAll(() => world.close());

test('a screen is drawn again when what it shows has changed, and only then', async () => {
  const noor = await world.open('noor');
  await world.open('theo');
  const drawn: string[] = [];
  function Thread({ peer }: { peer: string }) {
    const rows = useChat((chat) => chat.messagesFor(peer));
    const name = useChat((chat) => chat.nameFor(peer));
    drawn.push(peer);
    return <Text>{`${peer} ${name}: ${rows.map(({ text }) => text).join(', ')}`}</Text>;
  }
  render(
    <ChatContext value={noor.engine}>
      <Thread peer="u-theo" />
      <Thread peer="u-ploy" />
    </ChatContext>,
  );
  drawn.length = 0;
  await act(async () => noor.chat.send('u-theo', 'hello'));
  screen.getByText('u-theo undefined: hello');
  expect(new Set(drawn)).toEqual(new Set(['u-theo']));
  await act(async () => noor.chat.savePerson('u-ploy', 'Ploy'));
  screen.getByText('u-ploy Ploy: ');
  await act(() => until('the text has gone', () => noor.chat.messagesFor('u-theo')[0]?.status !== 'sending'));
});

test('there are no chats outside their provider', () => {
  jest.spyOn(console, 'error').mockImplementation(() => {});
  const Screen = () => <Text>{String(useChat())}</Text>;
  expect(() => render(<Screen />)).toThrow('useChat must be used within a ChatProvider');
});
