import { type CallEvent, type CallState, initialCallState, reduceCall } from './callState';

const place: CallEvent = { t: 'place', cid: 'm', peerId: 'theo', relayOnly: true };
const offer = (cid: string, peerId = 'theo'): CallEvent => ({ t: 'offer', cid, peerId, relayOnly: false });
const push = (peerId = 'theo'): CallEvent => ({ t: 'push', cid: 'm', peerId, relayOnly: true });
const answer: CallEvent = { t: 'answer', cid: 'm' };

/** Plays events from the beginning, and gives the phase with the effects of the last one. */
function play(...events: CallEvent[]) {
  let state: CallState = initialCallState;
  let effects: string[] = [];
  for (const event of events) {
    const next = reduceCall(state, event, 5000);
    state = next.state;
    effects = next.effects.map((effect) => {
      if (effect.t === 'send') return `${effect.signal.t} ${effect.signal.cid} to ${effect.to}`;
      return effect.t === 'setup' ? `setup ${effect.role} ${effect.relayOnly ? 'relay' : 'all'}` : effect.t;
    });
  }
  return { state, said: [state.phase, state.endReason, ...effects].filter((part) => part !== null).join(', ') };
}

test.each<[string, string, CallEvent[]]>([
  ['a call goes out', 'dialing, setup caller relay, arm-timeout', [place]],
  ['it is answered', 'connecting, apply-answer, arm-timeout', [place, answer]],
  ['it connects', 'connected, clear-timeout', [place, answer, { t: 'connected' }]],
  ['nobody answers', 'ended, no-answer, close, bye m to theo', [place, { t: 'ring-timeout', cid: 'm' }]],
  ['it is declined', 'ended, peer-declined, clear-timeout, close', [place, { t: 'peer-decline', cid: 'm' }]],
  ['the line is busy', 'ended, busy, clear-timeout, close', [place, { t: 'peer-busy', cid: 'm' }]],
  ['the sound fails', 'ended, failed, clear-timeout, close, bye m to theo', [place, { t: 'failed' }]],
  ['the caller gives up', 'ended, hangup, clear-timeout, close, bye m to theo', [place, { t: 'hangup' }]],
  ['a call comes in', 'ringing, ring, arm-timeout', [offer('m')]],
  ['it is taken', 'connecting, stop-ring, clear-timeout, setup callee all, arm-timeout', [offer('m'), { t: 'accept' }]],
  [
    'it is refused',
    'ended, declined, stop-ring, clear-timeout, close, decline m to theo',
    [offer('m'), { t: 'hangup' }],
  ],
  ['its caller gives up', 'ended, missed, stop-ring, clear-timeout, close', [offer('m'), { t: 'peer-bye', cid: 'm' }]],
  ['it rings too long', 'ended, missed, stop-ring, close', [offer('m'), { t: 'ring-timeout', cid: 'm' }]],
  ['somebody else calls meanwhile', 'dialing, busy x to noor', [place, offer('x', 'noor')]],
  ['both call, and the own call stands', 'dialing', [place, offer('a')]],
  ['both call, and the other call stands', 'ringing, close, ring, arm-timeout', [place, offer('z')]],
  ['signals of another call change nothing', 'dialing', [place, { t: 'peer-bye', cid: 'x' }]],
  ['a late failure changes nothing', 'ringing', [offer('m'), { t: 'failed' }]],
  ['a push, the answer, then the offer', 'connecting, setup callee all', [push(), { t: 'accept' }, offer('m')]],
  ['a push, then the offer', 'ringing', [push(), offer('m')]],
  ['a push names one caller, the offer another', 'ringing, busy m to noor', [push(), offer('m', 'noor')]],
  ['the offer of a declined call comes late', 'ended, declined', [push(), { t: 'decline' }, offer('m')]],
])('%s', (_, said, events) => {
  expect(play(...events).said).toBe(said);
});

test('a call that was announced without its caller takes the sender of its offer', () => {
  expect(play(push(''), offer('m', 'noor')).state).toMatchObject({ peerId: 'noor', relayOnly: false });
});

test('the time of the first sound is noted, and a dismissed call leaves nothing', () => {
  const events: CallEvent[] = [place, answer, { t: 'connected' }, { t: 'hangup' }];
  expect(play(...events).state).toMatchObject({ phase: 'ended', connectedAt: 5000 });
  expect(play(...events, { t: 'reset' }).state).toBe(initialCallState);
});
