import { openWorld, until } from '../testing/people';

let world: Awaited<ReturnType<typeof openWorld>>;
beforeAll(async () => {
  world = await openWorld();
});
afterEach(() => world.reset());
afterAll(() => world.close());

test('a device that is let in gets the history, and the texts that come after', async () => {
  const [noor, theo] = [await world.open('noor'), await world.open('theo')];
  noor.chat.send(theo.userId, 'before');
  await until('the text is there', () => theo.chat.requests().length === 1);
  theo.chat.send(noor.userId, 'an answer');
  await until('the answer is there', () => noor.chat.messagesFor(theo.userId).length === 2);

  const { body } = await world.control('linked-devices', { username: 'noor' });
  expect(await noor.chat.linking.approveLink(body.deviceId, body.code)).toBe(true);
  noor.chat.linking.startBackfill(body.deviceId);
  let screen = body;
  const look = async () => {
    screen = (await world.standIn.ask('GET', `/control/linked-devices/${body.deviceId}`)).body;
    return screen;
  };
  while (!(await look()).historyEnded) await new Promise((resolve) => setTimeout(resolve, 20));
  expect(screen.contacts).toMatchObject([{ userId: theo.userId }]);

  theo.chat.send(noor.userId, 'after');
  while ((await look()).texts.length < 3) await new Promise((resolve) => setTimeout(resolve, 20));
  expect(screen.texts).toEqual([
    { from: noor.userId, to: theo.userId, text: 'before' },
    { from: theo.userId, to: noor.userId, text: 'an answer' },
    { from: theo.userId, to: noor.userId, text: 'after' },
  ]);
});
