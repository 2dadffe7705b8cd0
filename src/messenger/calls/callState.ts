/*
 * Models a call between two people as a state machine without side effects: an event and the
 * present state go in, and a new state comes out with a list of effects for other code to carry
 * out. A call begins as dialing or ringing, passes through connecting to connected, and can end
 * from each of these phases. Signals from the peer carry the `cid` of their call, so one that
 * belongs to another call changes nothing, while the user's own acts apply to whatever call is
 * present. An offer may follow a push for the same call, and `offerPending` joins the two.
 */
import type { CallSignal } from '../core/envelope';

/** How long a call rings, on both sides, and how long it may take from the answer to the first sound. */
export const RING_TIMEOUT_MS = 45000;

export type CallRole = 'caller' | 'callee';
export type CallEndReason =
  'hangup' | 'declined' | 'missed' | 'peer-hangup' | 'peer-declined' | 'busy' | 'no-answer' | 'failed';

export interface CallState {
  phase: 'idle' | 'dialing' | 'ringing' | 'connecting' | 'connected' | 'ended';
  cid: string | null;
  /** Empty while a call is known by a push that did not name its caller. */
  peerId: string | null;
  role: CallRole | null;
  /** Sound goes through relay servers only, so that the peer does not learn this phone's address. */
  relayOnly: boolean;
  endReason: CallEndReason | null;
  connectedAt: number | null;
  /** The phone heard of the call by a push, and its offer has not come yet. */
  offerPending: boolean;
}

export const initialCallState: CallState = {
  phase: 'idle',
  cid: null,
  peerId: null,
  role: null,
  relayOnly: true,
  endReason: null,
  connectedAt: null,
  offerPending: false,
};

interface Begun {
  cid: string;
  peerId: string;
  relayOnly: boolean;
}

export type CallEvent =
  | ({ t: 'place' | 'offer' | 'push' } & Begun)
  | { t: 'accept' | 'connected' | 'hangup' | 'decline' | 'failed' | 'reset' }
  | { t: 'answer' | 'ice' | 'peer-bye' | 'peer-decline' | 'peer-busy' | 'ring-timeout'; cid: string };

export type CallEffect =
  | { t: 'setup'; role: CallRole; relayOnly: boolean }
  | { t: 'send'; to: string; signal: CallSignal }
  | { t: 'arm-timeout' | 'clear-timeout' | 'ring' | 'stop-ring' | 'close' | 'apply-answer' | 'apply-ice' };

interface Transition {
  state: CallState;
  /** To be carried out in this order. */
  effects: CallEffect[];
}

const armTimeout: CallEffect = { t: 'arm-timeout' };
const clearTimeout: CallEffect = { t: 'clear-timeout' };
const ring: CallEffect = { t: 'ring' };
const stopRing: CallEffect = { t: 'stop-ring' };
const close: CallEffect = { t: 'close' };

/**
 * An ended call counts as free, so the next one can begin without a `reset` in between.
 */
const isFree = ({ phase }: CallState) => phase === 'idle' || phase === 'ended';
export const inCall = (state: CallState) => !isFree(state);

/** The transitions of a call. An event that does not apply gives the same state and no effects. */
export function reduceCall(state: CallState, event: CallEvent, now = Date.now()): Transition {
  const { phase, cid, peerId, relayOnly } = state;
  const unchanged: Transition = { state, effects: [] };
  const isSame = 'cid' in event && event.cid === cid;

  // Gives no effect while the peer is unknown, as after a push without a caller: declining then
  // ends the call here, and nothing is sent.
  const tell = (t: 'bye' | 'decline'): CallEffect[] =>
    cid && peerId ? [{ t: 'send', to: peerId, signal: { t, cid } }] : [];
  // Everything but the phase and the reason is kept, `offerPending` included, which `onOffer`
  // relies on after a pushed call has ended.
  const end = (endReason: CallEndReason, ...effects: CallEffect[]): Transition => ({
    state: { ...state, phase: 'ended', endReason },
    effects,
  });
  // Starts from the initial state, so that `endReason` and `connectedAt` of the last call do not
  // leak into this one.
  const begin = (role: CallRole, begun: Begun, offerPending: boolean, ...effects: CallEffect[]): Transition => ({
    state: {
      ...initialCallState,
      phase: role === 'caller' ? 'dialing' : 'ringing',
      role,
      cid: begun.cid,
      peerId: begun.peerId,
      relayOnly: begun.relayOnly,
      offerPending,
    },
    effects: [...effects, armTimeout],
  });

  switch (event.t) {
    case 'place':
      if (!isFree(state)) return unchanged;
      return begin('caller', event, false, { t: 'setup', role: 'caller', relayOnly: event.relayOnly });
    case 'push':
      return isFree(state) ? begin('callee', event, true, ring) : unchanged;
    case 'offer':
      return onOffer(state, event, begin);

    case 'accept':
      if (phase !== 'ringing') return unchanged;
      // The timeout starts anew: a call accepted after 40 seconds of ringing still has 45 seconds
      // to connect. While the offer is pending there is nothing to set up from, and `onOffer`
      // gives the `setup` effect later.
      return {
        state: { ...state, phase: 'connecting' },
        effects: [
          stopRing,
          clearTimeout,
          ...(state.offerPending ? [] : [{ t: 'setup', role: 'callee', relayOnly } as const]),
          armTimeout,
        ],
      };
    case 'answer':
      if (phase !== 'dialing' || !isSame) return unchanged;
      return { state: { ...state, phase: 'connecting' }, effects: [{ t: 'apply-answer' }, armTimeout] };
    case 'ice':
      // Passed on while ringing too, when no `setup` has been given yet.
      return isSame && !isFree(state) ? { state, effects: [{ t: 'apply-ice' }] } : unchanged;
    case 'connected':
      // A second report finds the phase already changed, so `connectedAt` keeps the time of the
      // first.
      if (phase !== 'connecting') return unchanged;
      return { state: { ...state, phase: 'connected', connectedAt: now }, effects: [clearTimeout] };

    case 'hangup':
    case 'decline':
      // Hanging up a call that still rings is the same as declining it.
      if (phase === 'ringing') return end('declined', stopRing, clearTimeout, close, ...tell('decline'));
      if (event.t === 'decline' || isFree(state)) return unchanged;
      return end('hangup', clearTimeout, close, ...tell('bye'));
    case 'peer-bye':
      if (!isSame || isFree(state)) return unchanged;
      if (phase === 'ringing') return end('missed', stopRing, clearTimeout, close);
      return end('peer-hangup', clearTimeout, close);
    case 'peer-decline':
    case 'peer-busy':
      if (!isSame || phase !== 'dialing') return unchanged;
      return end(event.t === 'peer-busy' ? 'busy' : 'peer-declined', clearTimeout, close);
    case 'ring-timeout':
      // The id keeps a timer of an earlier call from ending this one. No branch clears the
      // timeout, since it has just run out.
      if (!isSame) return unchanged;
      if (phase === 'dialing') return end('no-answer', close, ...tell('bye'));
      if (phase === 'ringing') return end('missed', stopRing, close);
      return phase === 'connecting' ? end('failed', close, ...tell('bye')) : unchanged;
    case 'failed':
      // While ringing there is no connection that could fail, and a late report from an own call
      // given up in `onOffer` must not end the new one.
      if (isFree(state) || phase === 'ringing') return unchanged;
      return end('failed', clearTimeout, close, ...tell('bye'));
    case 'reset':
      // Gives no effects, so a live call has to be ended first for its media to close and its peer
      // to hear of it.
      return { state: initialCallState, effects: [] };
  }
}

function onOffer(
  state: CallState,
  offer: Begun,
  begin: (role: CallRole, begun: Begun, offerPending: boolean, ...effects: CallEffect[]) => Transition,
): Transition {
  const { phase, cid, peerId } = state;
  // The push may have come without the caller; the offer has an authenticated sender.
  const isAnnounced = state.offerPending && offer.cid === cid && (!peerId || peerId === offer.peerId);
  if (isAnnounced) {
    const known = { ...state, offerPending: false, peerId: offer.peerId, relayOnly: offer.relayOnly };
    if (phase === 'ringing') return { state: known, effects: [] };
    if (phase === 'connecting') {
      return { state: known, effects: [{ t: 'setup', role: 'callee', relayOnly: offer.relayOnly }] };
    }
    // The pushed call was ended before its offer came. `offerPending` is still set, so the offer
    // lands here and does not ring again.
    return { state, effects: [] };
  }
  if (isFree(state)) return begin('callee', offer, false, ring);

  // Example: this side dials with id 'b' and gets offer 'c', which is greater, so it closes its
  // own call and rings. The peer dials with 'c', gets 'b' and stays as it is.
  const isGlare = phase === 'dialing' && peerId === offer.peerId;
  if (!isGlare) {
    return { state, effects: [{ t: 'send', to: offer.peerId, signal: { t: 'busy', cid: offer.cid } }] };
  }
  // Both called each other: the greater id stands, and its side goes on dialing.
  return offer.cid > (cid ?? '') ? begin('callee', offer, false, close, ring) : { state, effects: [] };
}
