import type { CallSignal } from '../core/envelope';
import { randomFrom } from '../core/testing';
import { type CallEndRecord, CallEngine, type CallEngineDeps } from './callEngine';
import { inCall } from './callState';
import { createSimulatedMedia } from './testing/simulatedMedia';

beforeEach(() => {
  jest.useFakeTimers();
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});
afterEach(() => jest.useRealTimers());

/** Two phones whose signals and steps take random times, so that they overtake each other. */
function setUp(seed: number) {
  const random = randomFrom(seed);
  const wait = () => new Promise<void>((resolve) => setTimeout(resolve, random(50)));
  const media = createSimulatedMedia(wait);
  const ended: Record<string, CallEndRecord[]> = { ann: [], bob: [] };
  const phone = (own: string, peer: string): CallEngine =>
    new CallEngine({
      createMedia: media.createMedia,
      fetchIce: () => wait().then(() => ({ iceServers: [] })),
      sendSignal: (to, signal) => void wait().then(() => to === peer && phones[peer]?.onSignal(own, signal)),
      policyFor: () => ({ verified: false, forceRelay: false }),
      onEnded: (record) => ended[own]?.push(record),
    });
  const phones: Record<string, CallEngine> = { ann: phone('ann', 'bob'), bob: phone('bob', 'ann') };
  return { random, media, ended, ann: phones.ann as CallEngine, bob: phones.bob as CallEngine };
}

test.each(Array.from({ length: 20 }, (_, seed) => seed + 1))(
  'a call connects whatever overtakes what (%i)',
  async (seed) => {
    const { ann, bob, media, ended } = setUp(seed);
    ann.place('bob');
    await jest.advanceTimersByTimeAsync(500);
    expect(bob.state.phase).toBe('ringing');
    bob.accept();
    await jest.advanceTimersByTimeAsync(1000);
    expect([ann.state.phase, bob.state.phase, media.openLegs()]).toEqual(['connected', 'connected', 2]);

    ann.hangup();
    await jest.advanceTimersByTimeAsync(500);
    expect([ann.state.endReason, bob.state.endReason, media.openLegs()]).toEqual(['hangup', 'peer-hangup', 0]);
    expect([ended.ann, ended.bob]).toMatchObject([[{ connected: true }], [{ connected: true }]]);
  },
);

test.each(Array.from({ length: 200 }, (_, seed) => seed + 1))(
  'hanging up, answering and calling at any moment leaves no call with one end and no open microphone (%i)',
  async (seed) => {
    const { random, ann, bob, media, ended } = setUp(seed);
    const phones = [ann, bob] as const;
    for (let step = 0; step < 30; step += 1) {
      const at = random(2) as 0 | 1;
      const phone = phones[at];
      const act = [
        () => phone.place(at === 0 ? 'bob' : 'ann'),
        () => phone.accept(),
        () => phone.accept(),
        () => phone.hangup(),
        () => phone.reset(),
      ][random(5)];
      act?.();
      await jest.advanceTimersByTimeAsync(random(120));
    }
    // By then, every unanswered call has timed out.
    await jest.advanceTimersByTimeAsync(100000);
    const isConnected = phones.map(({ state }) => state.phase === 'connected');
    expect(isConnected[0]).toBe(isConnected[1]);
    expect(phones.some(({ state }) => inCall(state) && state.phase !== 'connected')).toBe(false);
    expect(media.openLegs()).toBe(isConnected[0] ? 2 : 0);
    for (const records of Object.values(ended))
      expect(new Set(records.map(({ cid }) => cid)).size).toBe(records.length);
  },
);

/** One phone whose media need no time, with the signals that it sends. */
function openPhone(more: Partial<CallEngineDeps> = {}) {
  const sent: [string, CallSignal][] = [];
  const engine = new CallEngine({
    createMedia: createSimulatedMedia(async () => {}).createMedia,
    fetchIce: async () => ({ iceServers: [] }),
    sendSignal: (...signal) => sent.push(signal),
    policyFor: () => ({ verified: false, forceRelay: false }),
    ...more,
  });
  return { engine, sent };
}

test('during a call of another kind callers hear that the line is busy', () => {
  const { engine, sent } = openPhone({ isBusy: () => true });
  engine.onSignal('ann', { t: 'offer', cid: 'c', sdp: '' });
  engine.place('ann');
  expect([sent, engine.state.phase]).toEqual([[['ann', { t: 'busy', cid: 'c' }]], 'idle']);
});

test('a call whose end came before its offer is missed, and does not go on ringing', () => {
  const ended: CallEndRecord[] = [];
  const { engine } = openPhone({ onEnded: (record) => ended.push(record) });
  engine.onSignal('ann', { t: 'bye', cid: 'c' });
  engine.onSignal('ann', { t: 'offer', cid: 'c', sdp: '' });
  expect([engine.state.phase, ended]).toMatchObject(['ended', [{ peerId: 'ann', endReason: 'missed' }]]);
});

test('who calls again after a crash is heard, and the call before is over', async () => {
  const ended: CallEndRecord[] = [];
  const { engine, sent } = openPhone({ onEnded: (record) => ended.push(record) });
  engine.onSignal('ann', { t: 'offer', cid: 'c1', sdp: 'first' });
  engine.onSignal('ann', { t: 'offer', cid: 'c2', sdp: 'second' });
  expect(engine.state).toMatchObject({ phase: 'ringing', cid: 'c2' });
  engine.accept();
  await jest.advanceTimersByTimeAsync(0);
  engine.onSignal('ann', { t: 'offer', cid: 'c3', sdp: 'third' });
  expect(engine.state).toMatchObject({ phase: 'ringing', cid: 'c3' });
  expect(ended).toMatchObject([
    { cid: 'c1', endReason: 'missed' },
    { cid: 'c2', endReason: 'peer-hangup' },
  ]);
  expect(sent).not.toContainEqual(['ann', expect.objectContaining({ t: 'busy' })]);
  // Somebody else does not end it, and the push of a call that is over rings no more.
  engine.onSignal('bob', { t: 'offer', cid: 'd', sdp: '' });
  expect(sent).toContainEqual(['bob', { t: 'busy', cid: 'd' }]);
  engine.decline();
  engine.reset();
  engine.pushIncoming('ann', 'c3');
  expect(engine.state.phase).toBe('idle');
});

test('a call that has rung out while the app was in the background is over when it comes back', () => {
  const { engine } = openPhone();
  engine.onSignal('ann', { t: 'offer', cid: 'c', sdp: '' });
  jest.setSystemTime(Date.now() + 30_000);
  engine.onForeground();
  expect(engine.state.phase).toBe('ringing');
  jest.setSystemTime(Date.now() + 30_000);
  engine.onForeground();
  expect(engine.state).toMatchObject({ phase: 'ended', endReason: 'missed' });
});

test("declined on the phone's own call screen, a call does not ring when its offer comes, and is logged as declined", () => {
  const ended: CallEndRecord[] = [];
  const { engine, sent } = openPhone({ onEnded: (record) => ended.push(record) });
  engine.nativeAction('c', 'decline');
  expect(engine.awaitsCaller).toBe(true);
  engine.reset();
  engine.onSignal('ann', { t: 'offer', cid: 'c', sdp: 'hers' });
  expect([engine.state.phase, engine.awaitsCaller, sent]).toEqual([
    'idle',
    false,
    [['ann', { t: 'decline', cid: 'c' }]],
  ]);
  expect(ended).toMatchObject([{ peerId: 'ann', endReason: 'declined' }]);
});

test("answered on the phone's own call screen, a call connects when its offer comes", async () => {
  const { engine, sent } = openPhone();
  engine.nativeAction('c', 'accept');
  engine.onSignal('ann', { t: 'offer', cid: 'c', sdp: 'hers' });
  await jest.advanceTimersByTimeAsync(0);
  expect(engine.state).toMatchObject({ phase: 'connecting', peerId: 'ann' });
  expect(sent).toContainEqual(['ann', expect.objectContaining({ t: 'answer' })]);
  // Pressed once more, when the call is long over.
  engine.hangup();
  engine.reset();
  engine.nativeAction('c', 'accept');
  expect(engine.state.phase).toBe('idle');
});
