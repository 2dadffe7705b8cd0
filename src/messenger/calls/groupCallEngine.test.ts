import type { GroupCallSignal } from '../core/envelope';
import { randomFrom } from '../core/testing';
import { GroupCallEngine } from './groupCallEngine';
import { createSimulatedMedia } from './testing/simulatedMedia';

beforeEach(() => {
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
  const phones = new Map<string, GroupCallEngine>();
  const send = (from: string, to: string, signal: GroupCallSignal) => {
    if (signal.t === 'offer') offers.push(`${from} to ${to}`);
    wait().then(() => phones.get(to)?.incoming(from, signal));
  };
  for (const name of names) {
    const engine = new GroupCallEngine({
      send: (to, signal) => send(name, to, signal),
      myId: () => name,
      members: (group) => (group === 'g' ? names : []),
      createMedia: media.createMedia,
      fetchIce: () => wait().then(() => ({ iceServers: [] })),
      onState: () => {},
    });
    phones.set(name, engine);
  }
  const [ann, bob, cleo, dan] = [...phones.values()] as [
    GroupCallEngine,
    GroupCallEngine,
    GroupCallEngine,
    GroupCallEngine,
  ];
  return { random, media, offers, ann, bob, cleo, dan };
}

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
  bob.incoming('cleo', { t: 'offer', gcid: gcid ?? '', sdp: '' });
  expect(bob.state.participants).toEqual([]);
});
