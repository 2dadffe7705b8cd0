import { log } from '#/base/log';
import type { CallSignal } from '../core/envelope';
import { newCallId } from '../core/messages';
import type { CallMedia, CandidateRecord } from './callMedia.types';
import {
  type CallEffect,
  type CallEndReason,
  type CallEvent,
  type CallRole,
  type CallState,
  inCall,
  initialCallState,
  RING_TIMEOUT_MS,
  reduceCall,
} from './callState';
import { candidateAllowed, type IcePolicy, icePolicyFor } from './icePolicy';

/** Limits for signals that arrive before their offer: calls, and candidates per call. */
const KEPT_CALLS = 10;
const KEPT_CANDIDATES = 100;

/** How long a call that was declined by its push keeps the connection, to tell its caller. */
export const LONGEST_WAIT_FOR_CALLER_MS = 10_000;

export interface CallEndRecord {
  cid: string;
  peerId: string;
  role: CallRole;
  endReason: CallEndReason;
  connected: boolean;
  /** 0 when it never connected. */
  durationMs: number;
  endedAt: number;
}

export interface CallEngineDeps {
  now?(): number;
  /** Makes a new leg. Each call gets its own. */
  createMedia(): CallMedia;
  fetchIce(): Promise<{ iceServers: object[] }>;
  sendSignal(peer: string, signal: CallSignal): void;
  policyFor(peer: string): { verified: boolean; forceRelay: boolean };
  /** Whether a call of the other kind is using the microphone. */
  isBusy?(): boolean;
  onRing?(on: boolean): void;
  onEnded?(record: CallEndRecord): void;
}

/** The signals received for one call. Some arrive before the offer. */
interface Received {
  peer: string;
  offer?: string;
  answer?: string;
  candidates: CandidateRecord[];
  hasEnded?: boolean;
}

/** The media of one call. Its events are ignored once another leg has replaced it. */
interface Leg {
  cid: string;
  media: CallMedia;
  /** Candidates can be added only after the peer's description. */
  isDescribed: boolean;
}

/** Runs one-to-one calls: passes events to `reduceCall` and carries out its effects. */
export class CallEngine {
  private current = initialCallState;
  private leg: Leg | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;
  private timeoutAt = 0;
  private readonly received = new Map<string, Received>();
  /** Calls that were known by a push and ended before their offer named the caller, by id. */
  private readonly unnamed = new Map<string, CallEndRecord>();
  private readonly listeners = new Set<(state: CallState) => void>();

  constructor(private readonly deps: CallEngineDeps) {}

  get state(): CallState {
    return this.current;
  }

  subscribe(listener: (state: CallState) => void) {
    this.listeners.add(listener);
    return () => {
      this.listeners.delete(listener);
    };
  }

  /** Whether somebody has yet to hear that the call was declined. */
  get awaitsCaller() {
    const due = this.now() - LONGEST_WAIT_FOR_CALLER_MS;
    return [...this.unnamed.values()].some(({ endReason, endedAt }) => endReason === 'declined' && endedAt > due);
  }

  /** Whether the call is the present one, or ended before its offer came. */
  knows(cid: string) {
    return cid === this.current.cid || this.unnamed.has(cid);
  }

  /** Whether the present call is known by a push alone. */
  awaitsOffer(cid: string) {
    return cid === this.current.cid && this.current.offerPending;
  }

  place(peer: string) {
    if (inCall(this.current) || this.deps.isBusy?.()) return;
    this.dispatch({ t: 'place', cid: newCallId(), peerId: peer, relayOnly: this.isRelayOnly(peer) });
  }

  accept() {
    this.dispatch({ t: 'accept' });
  }

  hangup() {
    this.dispatch({ t: 'hangup' });
  }

  decline() {
    this.dispatch({ t: 'decline' });
  }

  /** Dismisses an ended call. Does nothing if another call has begun meanwhile. */
  reset() {
    if (!inCall(this.current)) this.dispatch({ t: 'reset' });
  }

  setMuted(on: boolean) {
    this.leg?.media.setMuted(on);
  }

  setSpeaker(on: boolean) {
    this.leg?.media.setSpeaker(on);
  }

  /** The phone heard of a call by a push. The caller may be unknown, and is empty then. */
  pushIncoming(peer: string, cid: string) {
    // A push may come after the call's own signals, and even after its end.
    if (this.deps.isBusy?.() || this.received.has(cid) || this.knows(cid)) return;
    this.dispatch({ t: 'push', cid, peerId: peer, relayOnly: this.isRelayOnly(peer) });
  }

  /** Timers stand still while the app is in the background, so a call may be overdue when it comes back. */
  onForeground() {
    const { cid } = this.current;
    if (cid && this.now() >= this.timeoutAt) this.dispatch({ t: 'ring-timeout', cid });
  }

  /**
   * A button of the phone's own call screen. In the background the app has no connection, so the button may be pressed
   * before the offer comes.
   */
  nativeAction(cid: string, action: 'accept' | 'decline' | 'end') {
    if (action !== 'end' && !inCall(this.current)) this.pushIncoming('', cid);
    if (cid !== this.current.cid) return;
    if (action === 'accept') this.accept();
    else if (action === 'decline') this.decline();
    else this.hangup();
  }

  onSignal(peer: string, signal: CallSignal) {
    const { cid } = signal;
    const received = this.receivedOf(peer, cid);
    if (received.peer !== peer) return;
    switch (signal.t) {
      case 'offer':
        if (received.offer !== undefined) return;
        received.offer = signal.sdp;
        if (this.unnamed.has(cid)) return this.nameEnded(peer, cid);
        if (this.deps.isBusy?.()) return this.deps.sendSignal(peer, { t: 'busy', cid });
        this.endBefore(peer, cid);
        this.dispatch({ t: 'offer', cid, peerId: peer, relayOnly: this.isRelayOnly(peer) });
        if (received.hasEnded) this.dispatch({ t: 'peer-bye', cid });
        return;
      case 'answer':
        received.answer = signal.sdp;
        break;
      case 'ice':
        if (received.candidates.length === KEPT_CANDIDATES) return;
        received.candidates.push({ candidate: signal.cand, sdpMid: signal.mid, sdpMLineIndex: signal.idx });
        break;
      case 'bye':
        received.hasEnded = true;
        break;
    }
    const { peerId } = this.current;
    // A call announced without its caller is matched by its id.
    if (peerId !== peer && peerId !== '') return;
    if (signal.t === 'answer' || signal.t === 'ice') this.dispatch({ t: signal.t, cid });
    else this.dispatch({ t: `peer-${signal.t}`, cid });
  }

  /** A phone has one call at a time. If it calls again, its end of the present call was lost: the app may have crashed. */
  private endBefore(peer: string, next: string) {
    const { phase, peerId, cid } = this.current;
    if (cid && peerId === peer && phase !== 'dialing' && next > cid) this.dispatch({ t: 'peer-bye', cid });
  }

  private receivedOf(peer: string, cid: string): Received {
    const held = this.received.get(cid) ?? { peer, candidates: [] };
    this.received.set(cid, held);
    for (const other of [...this.received.keys()].slice(0, -KEPT_CALLS)) {
      if (other !== this.current.cid) this.received.delete(other);
    }
    return held;
  }

  private policyOf(peer: string): IcePolicy {
    return icePolicyFor(this.deps.policyFor(peer));
  }

  private isRelayOnly(peer: string) {
    return this.policyOf(peer) === 'relay';
  }

  private now() {
    return (this.deps.now ?? Date.now)();
  }

  private dispatch(event: CallEvent) {
    const now = this.now();
    const before = this.current;
    const { state, effects } = reduceCall(before, event, now);
    this.current = state;
    for (const effect of effects) this.carryOut(effect);
    if (state.phase === 'ended' && before.phase !== 'ended') this.report(state, now);
    for (const listener of [...this.listeners]) listener(this.current);
  }

  private report({ cid, peerId, role, endReason, connectedAt }: CallState, endedAt: number) {
    if (!cid || !role || !endReason) return;
    const durationMs = connectedAt === null ? 0 : Math.max(0, endedAt - connectedAt);
    const connected = connectedAt !== null;
    const record: CallEndRecord = { cid, peerId: peerId ?? '', role, endReason, connected, durationMs, endedAt };
    if (peerId) return this.deps.onEnded?.(record);
    this.unnamed.set(cid, record);
    for (const oldest of [...this.unnamed.keys()].slice(0, -KEPT_CALLS)) this.unnamed.delete(oldest);
  }

  private nameEnded(peerId: string, cid: string) {
    const record = this.unnamed.get(cid);
    this.unnamed.delete(cid);
    if (!record) return;
    if (record.endReason === 'declined') this.deps.sendSignal(peerId, { t: 'decline', cid });
    this.deps.onEnded?.({ ...record, peerId });
  }

  private carryOut(effect: CallEffect) {
    switch (effect.t) {
      case 'setup':
        this.setUp(effect.role, effect.relayOnly ? 'relay' : 'all');
        break;
      case 'send':
        this.deps.sendSignal(effect.to, effect.signal);
        break;
      case 'apply-answer':
        this.applyAnswer();
        break;
      case 'apply-ice':
        this.applyCandidates();
        break;
      case 'ring':
      case 'stop-ring':
        this.deps.onRing?.(effect.t === 'ring');
        break;
      case 'arm-timeout':
        this.armTimeout();
        break;
      case 'clear-timeout':
        clearTimeout(this.timer);
        break;
      case 'close': {
        const leg = this.leg;
        this.leg = undefined;
        leg?.media.close();
      }
    }
  }

  private armTimeout() {
    clearTimeout(this.timer);
    const { cid } = this.current;
    this.timeoutAt = this.now() + RING_TIMEOUT_MS;
    if (cid) this.timer = setTimeout(() => this.dispatch({ t: 'ring-timeout', cid }), RING_TIMEOUT_MS);
  }

  private async setUp(role: CallRole, policy: IcePolicy) {
    const { cid, peerId } = this.current;
    if (!cid || !peerId) return;
    const leg: Leg = { cid, media: this.deps.createMedia(), isDescribed: false };
    this.leg = leg;
    await this.withLeg(leg, async () => {
      const ice = await this.deps.fetchIce();
      if (this.leg !== leg) return;
      await leg.media.start({ role, policy, ice }, this.eventsOf(leg, peerId, policy));
      if (this.leg !== leg) return leg.media.close();
      if (role === 'caller') return leg.media.createOffer();
      const offer = this.received.get(cid)?.offer;
      if (offer === undefined) throw new Error('missing offer');
      await leg.media.acceptOffer(offer);
      leg.isDescribed = true;
      this.applyCandidates();
    });
  }

  private eventsOf(leg: Leg, peer: string, policy: IcePolicy) {
    const { cid } = leg;
    const whileCurrent =
      <Args extends unknown[]>(handle: (...args: Args) => void) =>
      (...args: Args) => {
        if (this.leg === leg) handle(...args);
      };
    return {
      onLocalDescription: whileCurrent((sdp: string, t: 'offer' | 'answer') =>
        this.deps.sendSignal(peer, { t, cid, sdp }),
      ),
      onLocalIce: whileCurrent(({ candidate, sdpMid, sdpMLineIndex }: CandidateRecord) => {
        if (!candidateAllowed(candidate, policy)) return;
        this.deps.sendSignal(peer, { t: 'ice', cid, cand: candidate, mid: sdpMid, idx: sdpMLineIndex });
      }),
      onConnected: whileCurrent(() => this.dispatch({ t: 'connected' })),
      onFailed: whileCurrent(() => this.dispatch({ t: 'failed' })),
    };
  }

  /** A failure ends the call only while its leg is the current one. */
  private async withLeg(leg: Leg, work: () => Promise<void>) {
    try {
      await work();
    } catch (error) {
      if (this.leg !== leg) return;
      log.warn('call', 'the sound failed', error);
      this.dispatch({ t: 'failed' });
    }
  }

  private applyAnswer() {
    const leg = this.leg;
    const answer = leg && this.received.get(leg.cid)?.answer;
    if (!leg || answer === undefined) return;
    this.withLeg(leg, async () => {
      await leg.media.applyAnswer(answer);
      leg.isDescribed = true;
      this.applyCandidates();
    });
  }

  private applyCandidates() {
    const leg = this.leg;
    if (!leg?.isDescribed) return;
    const candidates = this.received.get(leg.cid)?.candidates.splice(0) ?? [];
    this.withLeg(leg, async () => {
      for (const candidate of candidates) await leg.media.addRemoteIce(candidate);
    });
  }
}
