import type { CallMedia } from '../calls/callMedia.types';
import { openWorld, until } from './testing/people';

const MINUTE = 60_000;

let world: Awaited<ReturnType<typeof openWorld>>;
beforeAll(async () => {
  world = await openWorld();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => world.reset());
afterAll(() => world.close());

/** Nobody answers here, so nothing of the sound is asked for. */
const createCallMedia = () => ({ close() {} }) as CallMedia;

test('an invitation to a group call rings, unless the relay has held it for more than five minutes', async () => {
  const [noor, theo] = [await world.open('noor', { createCallMedia }), await world.open('theo', { createCallMedia })];
  const group = noor.chat.createGroup([theo.userId]) ?? '';
  await until('the invitation to the group is there', () => theo.chat.groupInvites().length > 0);
  theo.chat.acceptGroupInvite(group);

  noor.chat.placeGroupCall(group);
  await until('it rings', () => theo.chat.groupCallState.phase === 'ringing');
  noor.chat.hangupGroupCall();
  theo.chat.hangupGroupCall();

  await world.control('clock', { offsetMs: -6 * MINUTE });
  noor.chat.placeGroupCall(group);
  noor.chat.sendGroup(group, 'Are you there?');
  await until('what was sent after it is there', () => theo.chat.groupMessagesFor(group).length > 0);
  expect(theo.chat.groupCallState.phase).not.toBe('ringing');
  await world.control('clock', { offsetMs: 0 });
});
