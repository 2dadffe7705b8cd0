import { openWorld, until } from './testing/people';

let world: Awaited<ReturnType<typeof openWorld>>;
beforeAll(async () => {
  world = await openWorld();
});
afterEach(() => world.reset());
afterAll(() => world.close());

test('a text goes from one phone to another, and its row says how far it came', async () => {
  const [noor, theo] = [await world.open('noor'), await world.open('theo')];
  noor.chat.send(theo.userId, ' hello ');
  const sent = () => noor.chat.messagesFor(theo.userId);
  expect(sent()).toMatchObject([{ text: 'hello', out: true, status: 'sending' }]);
  await until('the text is there', () => theo.chat.requests().length === 1);
  expect(theo.chat.messagesFor(noor.userId)).toMatchObject([{ text: 'hello', out: false }]);
  await until('it reads delivered', () => sent()[0]?.status === 'delivered');

  theo.chat.acceptRequest(noor.userId);
  theo.chat.markRead(noor.userId);
  await until('it reads read', () => sent()[0]?.status === 'read');
  await until('the handle is known', () => theo.chat.handleFor(noor.userId) === '@noor');
  await theo.restart();
  expect(theo.chat.conversations()).toMatchObject([
    { userId: noor.userId, handle: '@noor', preview: 'hello', unread: 0 },
  ]);
});
