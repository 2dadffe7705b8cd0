import { wait } from '#/base/wait';
import { createSimulatedMedia } from '../calls/testing/simulatedMedia';
import { createTestPhone, randomFrom } from '../core/testing';
import type { CallHandlers } from '../seams/tileSeams';
import { openWorld, type Person, until } from './testing/people';

const MINUTE = 60_000;

let world: Awaited<ReturnType<typeof openWorld>>;
beforeAll(async () => {
  world = await openWorld();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => world.reset());
afterAll(() => world.close());

const phaseOf = ({ chat }: Person) => chat.callState.phase;

/** Phones with sound, whose owners know each other. */
async function openPhones(names: string[], delay = () => wait(5)) {
  const media = createSimulatedMedia(delay);
  const people: Person[] = [];
  for (const name of names) people.push(await world.open(name, { createCallMedia: media.createMedia }));
  for (const { chat } of people) for (const { userId } of people) chat.registerPeer(userId, `@${userId}`);
  return { media, people };
}

async function createGroup([owner, ...members]: Person[]) {
  const group = owner?.chat.createGroup(members.map(({ userId }) => userId)) ?? '';
  for (const { chat } of members) {
    await until('the invitation to the group is there', () => chat.groupInvites().length > 0);
    chat.acceptGroupInvite(group);
  }
  return group;
}

test('a call reaches the new phone of somebody who was called before', async () => {
  const { media, people } = await openPhones(['noor', 'theo']);
  const [noor, theo] = people as [Person, Person];
  noor.chat.placeCall(theo.userId);
  await until('it rings', () => phaseOf(theo) === 'ringing');
  theo.chat.acceptCall();
  await until('they are connected', () => people.every((person) => phaseOf(person) === 'connected'));
  noor.chat.hangupCall();
  await until('both have hung up', () => people.every((person) => phaseOf(person) === 'ended'));

  await theo.close();
  const next = await world.open('theo', { createCallMedia: media.createMedia }, createTestPhone());
  next.chat.registerPeer(noor.userId, '@noor');
  await until('its keys are known', async () => {
    noor.chat.placeCall(next.userId);
    await wait(200);
    if (phaseOf(next) === 'ringing') return true;
    noor.chat.hangupCall();
    return false;
  });
});

test.each([
  ['are the same', 0],
  ['the relay is ahead', 300],
  ['the phone is ahead', -300],
])('after a start only a call that is still coming in rings (clocks: %s)', async (_, apart) => {
  const { media, people } = await openPhones(['noor']);
  const [noor] = people as [Person];
  const reportIncomingCall = jest.fn();
  let handlers: CallHandlers | undefined;
  const theo = await world.open('theo', {
    createCallMedia: media.createMedia,
    reportIncomingCall,
    registerCallHandlers(given) {
      handlers = given;
    },
  });
  theo.chat.registerPeer(noor.userId, '@noor');
  /** She calls while his phone is off, and her own ends before it can say that the call is over. */
  async function callAndDie(secondsAgo: number) {
    theo.auth.setActive(false);
    await world.control('clock', { offsetMs: apart * MINUTE - secondsAgo * 1000 });
    noor.chat.placeCall(theo.userId);
    await until('the call has reached the relay', async () => (await world.waitingFrames()).length > 0);
    await world.control('relay/lose');
    await noor.restart();
    await world.control('clock', { offsetMs: apart * MINUTE });
    await theo.restart();
  }

  await callAndDie(36_000);
  await until('the call is in the log', () => theo.chat.callLog().length > 0);
  const [{ id = '', outcome, shownAt = 0 } = {}] = theo.chat.callLog();
  const hoursAgo = (Date.now() + apart * MINUTE - shownAt) / (60 * MINUTE);
  expect([outcome, Math.round(hoursAgo), reportIncomingCall.mock.calls]).toEqual(['missed', 10, []]);
  // Its notification may still be there.
  handlers?.onNativeCallAction(id, 'accept');
  expect(phaseOf(theo)).toBe('idle');

  await callAndDie(20);
  await until('it rings', () => phaseOf(theo) === 'ringing');
});

test('a call during whose ringing the app ended rings on at the next start, or is a missed one', async () => {
  const { people } = await openPhones(['noor', 'theo']);
  const [noor, theo] = people as [Person, Person];
  async function callAndCrash(meanwhile?: () => Promise<unknown>) {
    noor.chat.placeCall(theo.userId);
    await until('it rings', () => phaseOf(theo) === 'ringing');
    // By then, his phone has also heard how to reach hers.
    await wait(500);
    await theo.crash(meanwhile);
  }
  await callAndCrash();
  await until('it rings again', () => phaseOf(theo) === 'ringing');
  theo.chat.acceptCall();
  await until('they talk', () => people.every((person) => phaseOf(person) === 'connected'));
  noor.chat.hangupCall();
  await until('it is over', () => theo.chat.callLog().length === 1);

  await callAndCrash(() => world.control('clock', { offsetMs: 10 * MINUTE }));
  await until('the second call is in the log', () => theo.chat.callLog().length === 2);
  expect([phaseOf(theo), theo.chat.callLog()[0]?.outcome]).toEqual(['idle', 'missed']);
  await world.control('clock', { offsetMs: 0 });
});

test('an invitation to a group call rings, unless the relay has held it for more than five minutes', async () => {
  // The clocks of the phones are an hour ahead.
  await world.control('clock', { offsetMs: -60 * MINUTE });
  const { people } = await openPhones(['noor', 'theo']);
  const [noor, theo] = people as [Person, Person];
  const group = await createGroup(people);
  noor.chat.placeGroupCall(group);
  await until('it rings', () => theo.chat.groupCallState.phase === 'ringing');
  noor.chat.hangupGroupCall();
  await until('it stops', () => theo.chat.groupCallState.phase === 'idle');

  theo.auth.setActive(false);
  await world.control('clock', { offsetMs: -66 * MINUTE });
  noor.chat.placeGroupCall(group);
  noor.chat.sendGroup(group, 'Are you there?');
  await until('both have reached the relay', async () => (await world.waitingFrames()).length > 1);
  await world.control('clock', { offsetMs: -60 * MINUTE });
  theo.auth.setActive(true);
  await until('what was sent after it is there', () => theo.chat.groupMessagesFor(group).length > 0);
  expect(theo.chat.groupCallState.phase).toBe('idle');
  // He can join it all the same.
  theo.chat.placeGroupCall(group);
  await until('they talk', () => people.every(({ chat }) => chat.groupCallState.connected.length === 1));
  await world.control('clock', { offsetMs: 0 });
});

test('a call and its refusal arrive although the line had died without a sign', async () => {
  const { people } = await openPhones(['noor', 'theo']);
  const [noor, theo] = people as [Person, Person];
  noor.chat.send(theo.userId, 'May I call?');
  await until('the text is there', () => theo.chat.messagesFor(noor.userId).length > 0);

  await world.control('relay/lose');
  noor.chat.placeCall(theo.userId);
  // Only her own line is tested: his comes back as a phone's does that is taken up.
  theo.auth.actions.relayRenew();
  await until('it rings', () => phaseOf(theo) === 'ringing', 12_000);
  await world.control('relay/lose');
  theo.chat.declineCall();
  noor.auth.actions.relayRenew();
  await until('she hears it', () => noor.chat.callState.endReason === 'peer-declined', 12_000);
}, 30_000);

test('a call survives that the back end does not answer for a moment', async () => {
  const { people } = await openPhones(['noor', 'theo']);
  const [noor, theo] = people as [Person, Person];
  await world.control('rules', { path: '/messenger/messages/turn', status: 503, times: 1 });
  noor.chat.placeCall(theo.userId);
  await until('it rings', () => phaseOf(theo) === 'ringing');
  // A hotel's page answers in its place.
  await world.control('rules', { path: '/messenger/messages/turn', body: { page: 'Welcome' }, times: 1 });
  theo.chat.acceptCall();
  await until('they talk', () => people.every((person) => phaseOf(person) === 'connected'));
});

test('in the background a call keeps the connection until its end has been told', async () => {
  const { people } = await openPhones(['noor', 'theo']);
  const [noor, theo] = people as [Person, Person];
  noor.chat.placeCall(theo.userId);
  await until('it rings', () => phaseOf(theo) === 'ringing');
  for (const { auth } of people) auth.setActive(false);
  expect(theo.auth.get().status).toBe('online');
  theo.chat.declineCall();
  await until('she hears it', () => noor.chat.callState.endReason === 'peer-declined');
  await until('nobody is connected', () => people.every(({ auth }) => auth.get().status === 'offline'));
});

test("a call that is answered on the phone's own call screen ends a group's ringing; a third one leaves its trace", async () => {
  let handlers: CallHandlers | undefined;
  const { media, people } = await openPhones(['noor', 'imani']);
  const [noor, imani] = people as [Person, Person];
  const theo = await world.open('theo', {
    createCallMedia: media.createMedia,
    registerCallHandlers: (given) => {
      handlers = given;
    },
  });
  for (const { userId } of people) theo.chat.registerPeer(userId, `@${userId}`);
  const group = await createGroup([noor, theo]);
  noor.chat.placeGroupCall(group);
  await until('the group rings', () => theo.chat.groupCallState.phase === 'ringing');
  imani.chat.placeCall(theo.userId);
  await until('she rings, too', () => phaseOf(theo) === 'ringing');
  handlers?.onNativeCallAction(theo.chat.callState.cid ?? '', 'accept');
  await until('they talk', () => phaseOf(theo) === 'connected');
  expect(theo.chat.groupCallState.phase).toBe('idle');

  noor.chat.hangupGroupCall();
  noor.chat.placeCall(theo.userId);
  await until('the line is busy', () => noor.chat.callState.endReason === 'busy');
  expect(theo.chat.callLog()).toMatchObject([{ peerId: noor.userId, direction: 'in', outcome: 'missed' }]);
  expect(phaseOf(theo)).toBe('connected');
});

test('signing out ends a call for the other one, too', async () => {
  const { people } = await openPhones(['noor', 'theo']);
  const [noor, theo] = people as [Person, Person];
  noor.chat.placeCall(theo.userId);
  await until('it rings', () => phaseOf(theo) === 'ringing');
  await noor.close();
  await until('it stops', () => phaseOf(theo) === 'ended');
});

test('who leaves or is taken out of a group during its call can go on writing', async () => {
  const { people } = await openPhones(['noor', 'theo', 'imani']);
  const [noor, theo, imani] = people as [Person, Person, Person];
  const group = await createGroup(people);
  noor.chat.placeGroupCall(group);
  await until('it rings', () => [theo, imani].every(({ chat }) => chat.groupCallState.phase === 'ringing'));
  noor.chat.removeFromGroup(group, theo.userId);
  await until('his phone is quiet', () => theo.chat.groupCallState.phase === 'idle');
  theo.chat.send(noor.userId, 'Why?');
  await until('his text is there', () => noor.chat.messagesFor(theo.userId).length > 0);
  noor.chat.leaveGroup(group);
  expect(noor.chat.groupCallState.phase).toBe('idle');
});

test('whatever three people do while frames are late and doubled, both ends of a call agree', async () => {
  const random = randomFrom(7);
  const { media, people } = await openPhones(['noor', 'theo', 'imani'], () => wait(random(60)));
  const group = await createGroup(people);
  await world.control('relay/faults', { delayMs: 100, doubled: 0.2, seed: 7 });
  for (let step = 0; step < 80; step += 1) {
    const { chat, userId } = people[random(3)] as Person;
    const peer = people[random(3)]?.userId ?? '';
    const acts = [
      () => peer !== userId && chat.placeCall(peer),
      () => chat.placeGroupCall(group),
      chat.acceptCall,
      chat.joinGroupCall,
      chat.hangupCall,
      chat.hangupGroupCall,
      chat.dismissCall,
    ];
    acts[random(acts.length)]?.();
    await wait(random(150));
    expect(people.filter((person) => phaseOf(person) === 'connected' && person.chat.groupCallState.gcid)).toEqual([]);
  }
  await world.control('relay/faults', {});
  await until('both ends agree', () =>
    people.every((person) => {
      const { phase, peerId, cid } = person.chat.callState;
      const other = people.find(({ userId }) => userId === peerId)?.chat.callState;
      if (phase === 'connected' && (other?.phase !== phase || other.cid !== cid)) return false;
      const call = person.chat.groupCallState;
      const talking = people.filter(({ chat }) => chat !== person.chat && chat.groupCallState.gcid === call.gcid);
      const inCall = talking.filter(({ chat }) => chat.groupCallState.phase === 'connected');
      return call.phase !== 'connected' || call.connected.length === inCall.length;
    }),
  );
  for (const { chat } of people) {
    chat.hangupCall();
    chat.hangupGroupCall();
  }
  await until('no microphone is open', () => media.openLegs() === 0);
}, 60_000);
