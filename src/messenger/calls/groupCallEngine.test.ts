/*
 * Lets four engines call each other over a simulated network with simulated media, on a fake
 * clock. `setUp` wires them up: what one sends reaches the `incoming` of another after a random
 * pause, so signals may overtake each other. The tests act as the users would, advance the clock,
 * and then compare the states of the phones with the number of open media legs. Other phones learn
 * of an act only once the clock has moved, so a check without an advance before it looks at what a
 * phone knows by itself.
 */
import type { GroupCallSignal } from '../core/envelope';
import { randomFrom } from '../core/testing';
import { type CallPlace, GroupCallEngine } from './groupCallEngine';
import { createSimulatedMedia } from './testing/simulatedMedia';

beforeEach(() => {
  // Has to come before `setUp`, since the pauses, the ring timers and `Date.now()` must all follow
  // the same fake clock.
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => jest.useRealTimers());

const names = ['ann', 'bob', 'cleo', 'dan'];

function setUp(seed: number) {
  const random = randomFrom(seed);
  const wait = () => new Promise<void>((resolve) => setTimeout(resolve, random(50)));
  const media = createSimulatedMedia(wait);
  const offers: string[] = [];
  // Counted across all phones and passed as `sentAt`, so that two signals sent in the same
  // millisecond still have an order.
  let sent = 0;
  const phones = new Map<string, GroupCallEngine>();
  /** How often each signal arrives. */
  const network = { copies: 1, offline: '' };
  const members = [...names];
  /** Answers of the back end, and microphones, that fail. */
  const failing = { answers: 0, microphones: [] as string[] };
  const send = (from: string, to: string, signal: GroupCallSignal) => {
    if (signal.t === 'offer') offers.push(`${from} to ${to}`);
    sent += 1;
    // Taken before the pause, so that copies of a signal carry the same number. The engine drops a
    // second `leave` by that equality.
    const sentAt = sent;
    const carry = async () => {
      await wait();
      // Signals from or to a phone that is offline are held back, not lost.
      while ([from, to].includes(network.offline)) await wait();
      // The phone is looked up on arrival, so a restarted app gets what was sent to the one before
      // it.
      phones.get(to)?.incoming(from, signal, sentAt);
    };
    for (let copy = 0; copy < network.copies; copy += 1) carry();
  };
  // Kept outside the engines: a restarted app still knows who was in which call, but has lost its
  // legs and turns.
  const kept = new Map(names.map((name) => [name, new Map<string, CallPlace>()]));
  /** Starts a member's app, with what it has kept. */
  function start(name: string) {
    // An engine that was there before is replaced without a `hangup`, so the others get no
    // `leave`, as when an app dies.
    const engine = new GroupCallEngine({
      send: (to, signal) => send(name, to, signal),
      myId: () => name,
      // Returns the shared array itself, so a test that removes a name from it changes the group
      // for every phone.
      members: (group) => (group === 'g' ? members : []),
      createMedia() {
        const leg = media.createMedia();
        if (!failing.microphones.includes(name)) return leg;
        return { ...leg, start: () => wait().then(() => Promise.reject(new Error('refused'))) };
      },
      async fetchIce() {
        await wait();
        // With `answers` at 4, the next four requests leave 3, 2, 1 and 0 and fail; the fifth
        // leaves -1 and succeeds.
        failing.answers -= 1;
        if (failing.answers >= 0) throw new Error('no answer');
        return { iceServers: [] };
      },
      isOnline: () => network.offline !== name,
      onState: () => {},
      places: kept.get(name) ?? new Map(),
    });
    phones.set(name, engine);
    return engine;
  }
  const [ann, bob, cleo, dan] = names.map(start) as [
    GroupCallEngine,
    GroupCallEngine,
    GroupCallEngine,
    GroupCallEngine,
  ];
  return { random, media, offers, members, failing, network, start, ann, bob, cleo, dan };
}

/**
 * Long enough for many signal pauses in a row, yet shorter than the retry pause of 2000 ms and the
 * ring time, so one `settle` alone reaches neither.
 */
const settle = () => jest.advanceTimersByTimeAsync(1000);

test.each(Array.from({ length: 20 }, (_, seed) => seed + 1))(
  'everybody hears everybody, and the smaller id offers (%i)',
  async (seed) => {
    const { ann, bob, cleo, dan, media, offers } = setUp(seed);
    bob.place('g');
    await settle();
    expect([ann, cleo, dan].map(({ state }) => state.phase)).toEqual(['ringing', 'ringing', 'ringing']);
    ann.join();
    cleo.join();
    dan.hangup();
    await settle();
    expect([ann, bob, cleo].map(({ state }) => [...state.connected].sort())).toEqual([
      ['bob', 'cleo'],
      ['ann', 'cleo'],
      ['ann', 'bob'],
    ]);
    expect(offers.sort()).toEqual(['ann to bob', 'ann to cleo', 'bob to cleo']);

    cleo.hangup();
    await settle();
    // Each connection has a leg at both ends, so the one left between ann and bob counts as two.
    expect([ann.state.participants, bob.state.connected, media.openLegs()]).toEqual([['bob'], ['ann'], 2]);
    ann.hangup();
    bob.hangup();
    await settle();
    expect([ann.state.phase, media.openLegs()]).toEqual(['idle', 0]);
  },
);

test('strangers and other calls change nothing', async () => {
  const { ann, bob } = setUp(1);
  ann.incoming('eve', { t: 'invite', gcid: 'x', g: 'g' });
  ann.incoming('bob', { t: 'invite', gcid: 'x', g: 'other' });
  expect(ann.state.phase).toBe('idle');
  bob.place('g');
  await settle();
  const { gcid } = bob.state;
  for (const signal of [
    { t: 'join', gcid: gcid ?? '' },
    { t: 'offer', gcid: gcid ?? '', sdp: '' },
  ] as const) {
    bob.incoming('eve', signal);
    bob.incoming('ann', { ...signal, gcid: 'x' });
  }
  // cleo is a member, but bob has the smaller id and makes the offer between them, so hers is
  // ignored.
  bob.incoming('cleo', { t: 'offer', gcid: gcid ?? '', sdp: '' });
  expect(bob.state.participants).toEqual([]);
});

const seeds = (count: number) => Array.from({ length: count }, (_, seed) => seed + 1);

test.each(seeds(20))('members who call at the same moment end up in one call (%i)', async (seed) => {
  const { ann, bob, cleo } = setUp(seed);
  ann.place('g');
  bob.place('g');
  await settle();
  // The empty call with the smaller id gives way to the other, so cleo rings for one call and both
  // callers are in it.
  expect([ann.state.phase, cleo.state.phase]).toEqual(['connected', 'ringing']);
  cleo.join();
  await settle();
  expect([ann, bob, cleo].map(({ state }) => state.connected.length)).toEqual([2, 2, 2]);
});

test('a phone stops ringing when the last one has left, and rings for the next call', async () => {
  const { ann, bob, cleo } = setUp(1);
  ann.place('g');
  await settle();
  cleo.join();
  await settle();
  ann.hangup();
  await settle();
  expect(bob.state).toMatchObject({ phase: 'ringing', participants: ['cleo'] });
  cleo.hangup();
  await settle();
  expect(bob.state.phase).toBe('idle');
  ann.place('g');
  await settle();
  expect(bob.state.phase).toBe('ringing');
});

test('who is muted while alone in a call stays muted when others join', async () => {
  const { ann, bob, cleo, media } = setUp(1);
  ann.place('g');
  // There is no leg to mute yet. The engine remembers the wish and applies it when a leg has
  // started.
  ann.setMuted(true);
  await settle();
  bob.join();
  await settle();
  expect([media.openLegs(), media.audibleLegs()]).toEqual([2, 1]);
  bob.hangup();
  await settle();
  cleo.join();
  await settle();
  // The leg to cleo is ann's only one by now and was made after the mute, so it has to be muted
  // anew.
  expect([media.openLegs(), media.audibleLegs()]).toEqual([2, 1]);
});

test.each(seeds(10))('members find each other again after their connections were lost (%i)', async (seed) => {
  const { ann, bob, cleo, media } = setUp(seed);
  ann.place('g');
  await settle();
  bob.join();
  cleo.join();
  await settle();
  media.loseConnections();
  // Losing a connection empties `connected` but not `participants`, and the retry depends on that.
  expect(ann.state).toMatchObject({ participants: expect.arrayContaining(['bob', 'cleo']), connected: [] });
  // Covers the retry pause of 2000 ms and the time to connect again.
  await jest.advanceTimersByTimeAsync(4000);
  expect([ann, bob, cleo].map(({ state }) => state.connected.length)).toEqual([2, 2, 2]);
  expect(media.openLegs()).toBe(6);
});

test.each(seeds(10))('a connection that could not be made is tried again (%i)', async (seed) => {
  const { ann, bob, cleo, failing } = setUp(seed);
  ann.place('g');
  await settle();
  // Set while ann is alone and requests nothing, so that the failures fall on the connections made
  // after the joins.
  failing.answers = 4;
  bob.join();
  cleo.join();
  await jest.advanceTimersByTimeAsync(6000);
  expect([ann, bob, cleo].map(({ state }) => state.connected.length)).toEqual([2, 2, 2]);
});

test.each(seeds(20))('signals that come twice break no connection (%i)', async (seed) => {
  const { ann, bob, cleo, network } = setUp(seed);
  // The repeats are stopped in different places: offers by their remembered text, answers by
  // `isAnswered`.
  network.copies = 2;
  ann.place('g');
  await settle();
  bob.join();
  cleo.join();
  await settle();
  expect([ann, bob, cleo].map(({ state }) => state.connected.length)).toEqual([2, 2, 2]);
});

test('who has no microphone leaves the call', async () => {
  const { ann, bob, cleo, failing, media } = setUp(1);
  ann.place('g');
  await settle();
  cleo.join();
  await settle();
  // Has to come before the join, since the list is read when the media are created.
  failing.microphones.push('bob');
  bob.join();
  await settle();
  expect([bob.state.phase, ann.state.participants, cleo.state.participants]).toEqual(['idle', ['cleo'], ['ann']]);
  expect(media.openLegs()).toBe(2);
});

test('somebody who is taken out of the group hears no more of its call', async () => {
  const { ann, bob, cleo, media, members } = setUp(1);
  ann.place('g');
  await settle();
  bob.join();
  cleo.join();
  await settle();
  members.splice(members.indexOf('bob'), 1);
  for (const phone of [ann, bob, cleo]) phone.followMembers();
  // No time has passed, so no `leave` has arrived: each phone has drawn the consequence from the
  // list of members itself.
  expect([ann, bob, cleo].map(({ state }) => state.participants)).toEqual([['cleo'], [], ['ann']]);
  expect([bob.state.phase, media.openLegs()]).toEqual(['idle', 2]);
});

test('a call whose caller has vanished stops ringing; those who talk go on, and it does not ring again', async () => {
  const { ann, bob, cleo, dan } = setUp(1);
  ann.place('g');
  await settle();
  const { gcid } = ann.state;
  bob.join();
  // With the second from `settle` this makes 44 seconds, just short of the ring time of 45; the
  // next 2 seconds go past it.
  await jest.advanceTimersByTimeAsync(43_000);
  expect(cleo.state.phase).toBe('ringing');
  await jest.advanceTimersByTimeAsync(2000);
  expect([ann, bob, cleo, dan].map(({ state }) => state.phase)).toEqual(['connected', 'connected', 'idle', 'idle']);
  // The end of the ringing was noted as cleo's own turn in this call, which is why the same `gcid`
  // does not ring again.
  cleo.incoming('ann', { t: 'invite', gcid: gcid ?? '', g: 'g' });
  expect(cleo.state.phase).toBe('idle');
});

test('who has missed, declined or left the call of a group joins it by calling the group', async () => {
  const { ann, bob, cleo, dan } = setUp(1);
  const phones = [ann, bob, cleo, dan];
  const connections = () => phones.map(({ state }) => state.connected.length);
  ann.place('g');
  await settle();
  bob.join();
  cleo.hangup();
  // Lets the ringing on dan's phone run out, so that he has missed the call while cleo has
  // declined it.
  await jest.advanceTimersByTimeAsync(45_000);
  for (const phone of [cleo, dan]) phone.place('g');
  await settle();
  expect(connections()).toEqual([3, 3, 3, 3]);
  bob.hangup();
  await settle();
  bob.place('g');
  await settle();
  expect(connections()).toEqual([3, 3, 3, 3]);

  // Each `leave` removes the sender's place on the other phones, so the next `place` finds no call
  // to join and invites.
  for (const phone of phones) phone.hangup();
  await settle();
  ann.place('g');
  await settle();
  expect(dan.state.phase).toBe('ringing');
});

test('whose app has ended during a call joins it again by calling the group', async () => {
  const { ann, bob, cleo, start } = setUp(1);
  ann.place('g');
  await settle();
  bob.join();
  cleo.join();
  await settle();
  const restarted = start('cleo');
  restarted.place('g');
  // Checked before any signal arrives, so the participants come from the kept places.
  expect(restarted.state).toMatchObject({ gcid: ann.state.gcid, participants: ['ann', 'bob'] });
});

test('where nobody is in the call of a group any more, calling the group makes the others ring', async () => {
  const { ann, bob, cleo, dan, start } = setUp(1);
  ann.place('g');
  await settle();
  bob.join();
  await jest.advanceTimersByTimeAsync(45_000);
  const restarted = ['ann', 'bob'].map(start);
  cleo.place('g');
  // cleo first joins the call she remembers. Ten checks, one a second, must pass without an
  // answer, so after 9 seconds dan is still left in peace, and after 11 the new call rings.
  await jest.advanceTimersByTimeAsync(9000);
  expect([cleo.state.participants, dan.state.phase]).toEqual([['ann', 'bob'], 'idle']);
  await jest.advanceTimersByTimeAsync(2000);
  expect([...restarted, dan].map(({ state }) => state.phase)).toEqual(['ringing', 'ringing', 'ringing']);
  dan.join();
  await jest.advanceTimersByTimeAsync(11_000);
  expect([cleo, dan].map(({ state }) => state.connected)).toEqual([['dan'], ['cleo']]);
});

test('who calls the group while her line is down still joins the call that it has', async () => {
  const { ann, bob, cleo, dan, network } = setUp(1);
  ann.place('g');
  await settle();
  bob.join();
  for (const one of [cleo, dan]) one.hangup();
  await settle();
  network.offline = 'cleo';
  cleo.place('g');
  // Far longer than the ten seconds of waiting for an answer, but they do not count down while
  // offline, so no new call begins.
  await jest.advanceTimersByTimeAsync(30_000);
  network.offline = '';
  await settle();
  expect([[...cleo.state.connected].sort(), dan.state.phase]).toEqual([['ann', 'bob'], 'idle']);
});

test('who has hung up because the others were gone makes everybody ring at once with the next call', async () => {
  const { ann, bob, dan, media, start } = setUp(1);
  ann.place('g');
  await settle();
  bob.join();
  await settle();
  start('ann');
  media.loseConnections();
  // The ringing on dan's phone is over by now, and bob's leg to ann has been without a connection
  // for more than ten seconds. Hanging up therefore forgets her place, and the next call skips the
  // wait.
  await jest.advanceTimersByTimeAsync(45_000);
  bob.hangup();
  bob.place('g');
  await settle();
  expect(dan.state.phase).toBe('ringing');
});

test('an invitation that is read late does not ring, and its call can be joined for an hour', async () => {
  const { ann, cleo } = setUp(1);
  const invitation = (gcid: string, minutesAgo: number) => {
    // An invitation held for over five minutes does not ring, but its place lasts an hour from the
    // sending: after 59 minutes one is left, after 61 none.
    cleo.incoming('ann', { t: 'invite', gcid, g: 'g' }, undefined, minutesAgo * 60_000);
    expect(cleo.state.phase).toBe('idle');
    cleo.place('g');
    return cleo.state.gcid;
  };
  expect(invitation('x', 59)).toBe('x');
  expect(ann.state.phase).toBe('idle');
  cleo.hangup();
  expect(invitation('y', 61)).not.toBe('y');
});

test.each(seeds(200))('whatever members do at any moment, those in a call hear each other (%i)', async (seed) => {
  const { random, media, ...people } = setUp(seed);
  const phones = [people.ann, people.bob, people.cleo, people.dan];
  for (let step = 0; step < 40; step += 1) {
    const phone = phones[random(4)];
    // `join` stands twice because it does nothing unless the phone rings; this way more calls get
    // several members.
    const acts = [() => phone?.place('g'), () => phone?.join(), () => phone?.join(), () => phone?.hangup()];
    acts[random(4)]?.();
    // Often shorter than it takes to connect, so that acts fall into the middle of joining and
    // leaving.
    await jest.advanceTimersByTimeAsync(random(120));
  }
  await settle();
  let legs = 0;
  for (const [at, { state }] of phones.entries()) {
    // Matches phones to names by position, so `phones` must keep the order of `names`. That order
    // is alphabetical, which lets the sorted lists be compared with `talking` below.
    const others = names.filter((_, other) => other !== at && phones[other]?.state.gcid === state.gcid);
    const talking = others.filter((name) => phones[names.indexOf(name)]?.inCall);
    // A phone that rings may not know all participants yet, but shows none who has left.
    if (!phones[at]?.inCall) {
      expect(talking).toEqual(expect.arrayContaining(state.participants));
      continue;
    }
    expect([[...state.participants].sort(), [...state.connected].sort()]).toEqual([talking, talking]);
    legs += talking.length;
  }
  // Three members in one call make 3 times 2 legs. A higher count would mean that a leg was left
  // open after its call.
  expect(media.openLegs()).toBe(legs);
});
