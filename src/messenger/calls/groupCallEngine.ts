import { ignoreFailure } from '#/inBackground';
import type { GroupCallSignal } from '../core/envelope';
import { newCallId } from '../core/messages';
import type { CallMedia, CandidateRecord } from './callMedia.types';
import { candidateAllowed } from './icePolicy';

export interface GroupCallState {
  phase: 'idle' | 'ringing' | 'connected' | 'ended';
  gcid: string | null;
  groupId: string | null;
  /** Other members known to be in the call, in the order of their appearance. */
  participants: string[];
  /** Those whose sound has connected. */
  connected: string[];
}

export const initialGroupCallState: GroupCallState = {
  phase: 'idle',
  gcid: null,
  groupId: null,
  participants: [],
  connected: [],
};

/** The sound between this phone and one other member. */
interface Leg {
  media: CallMedia;
  isStarted: boolean;
  /** Candidates are of no use before the peer's description. */
  isDescribed: boolean;
  /** One that came before the leg was ready. */
  offer?: string;
  candidates: CandidateRecord[];
}

export interface GroupCallEngineDeps {
  send(peer: string, signal: GroupCallSignal): void;
  myId(): string;
  members(groupId: string): string[];
  createMedia(): CallMedia;
  fetchIce(): Promise<{ iceServers: object[] }>;
  /** A call of another kind has the microphone. */
  isBusy?(): boolean;
  onState(state: GroupCallState): void;
}

/**
 * Runs a call between the members of one group. Each phone has a leg to every other one; on each, the side with the
 * smaller user id makes the offer. All sound goes through relay servers.
 */
export class GroupCallEngine {
  #state = initialGroupCallState;
  readonly #legs = new Map<string, Leg>();

  constructor(private readonly deps: GroupCallEngineDeps) {}

  get state(): GroupCallState {
    return this.#state;
  }

  get inCall() {
    return this.#state.phase === 'connected';
  }

  place(groupId: string) {
    if (this.inCall || this.#state.phase === 'ringing' || this.deps.isBusy?.()) return;
    const gcid = newCallId();
    this.#set({ ...initialGroupCallState, phase: 'connected', gcid, groupId });
    this.#tellOthers(groupId, { t: 'invite', gcid, g: groupId });
  }

  join() {
    const { phase, gcid, groupId, participants } = this.#state;
    if (phase !== 'ringing' || !gcid || !groupId || this.deps.isBusy?.()) return;
    this.#set({ phase: 'connected' });
    this.#tellOthers(groupId, { t: 'join', gcid });
    for (const peer of participants) this.#ensureLeg(peer);
  }

  /** Declines a call that is ringing, too. */
  hangup() {
    const { phase, gcid, groupId } = this.#state;
    if (phase === 'idle' || phase === 'ended') return;
    if (gcid && groupId) this.#tellOthers(groupId, { t: 'leave', gcid });
    for (const { media } of this.#legs.values()) media.close();
    this.#legs.clear();
    this.#set({ phase: 'ended' });
    this.#set(initialGroupCallState);
  }

  setMuted(on: boolean) {
    for (const { media } of this.#legs.values()) media.setMuted(on);
  }

  setSpeaker(on: boolean) {
    for (const { media } of this.#legs.values()) media.setSpeaker(on);
  }

  incoming(sender: string, signal: GroupCallSignal) {
    const { phase, gcid, groupId } = this.#state;
    if (signal.t === 'invite') {
      const isFree = phase === 'idle' || phase === 'ended';
      if (!isFree || this.deps.isBusy?.() || !this.#othersIn(signal.g).includes(sender)) return;
      const invited = { gcid: signal.gcid, groupId: signal.g, participants: [sender] };
      this.#set({ ...initialGroupCallState, phase: 'ringing', ...invited });
      return;
    }
    if (!groupId || signal.gcid !== gcid || !this.#othersIn(groupId).includes(sender)) return;
    switch (signal.t) {
      case 'join':
        this.#addParticipant(sender);
        if (this.inCall) this.#ensureLeg(sender);
        return;
      case 'leave':
        this.#dropLeg(sender);
        this.#set({ participants: this.#state.participants.filter((peer) => peer !== sender) });
        return;
      case 'offer':
        if (this.inCall && sender < this.deps.myId()) this.#onOffer(sender, signal.sdp);
        return;
      case 'answer': {
        const leg = this.#legs.get(sender);
        if (leg?.isStarted) this.#describe(sender, leg, () => leg.media.applyAnswer(signal.sdp));
        return;
      }
      case 'ice': {
        const leg = this.#legs.get(sender);
        leg?.candidates.push({ candidate: signal.cand, sdpMid: signal.mid, sdpMLineIndex: signal.idx });
        if (leg) this.#applyCandidates(leg);
      }
    }
  }

  #set(change: Partial<GroupCallState>) {
    this.#state = { ...this.#state, ...change };
    this.deps.onState(this.#state);
  }

  #othersIn(groupId: string) {
    return this.deps.members(groupId).filter((member) => member && member !== this.deps.myId());
  }

  #tellOthers(groupId: string, signal: GroupCallSignal) {
    for (const member of this.#othersIn(groupId)) this.deps.send(member, signal);
  }

  #addParticipant(peer: string) {
    const { participants } = this.#state;
    if (!participants.includes(peer)) this.#set({ participants: [...participants, peer] });
  }

  #ensureLeg(peer: string, offer?: string) {
    if (this.#legs.has(peer)) return;
    this.#addParticipant(peer);
    const leg: Leg = { media: this.deps.createMedia(), isStarted: false, isDescribed: false, offer, candidates: [] };
    this.#legs.set(peer, leg);
    this.#withLeg(peer, leg, () => this.#setUp(peer, leg));
  }

  async #setUp(peer: string, leg: Leg) {
    const { media } = leg;
    const isCaller = this.deps.myId() < peer;
    const isCurrent = () => this.#legs.get(peer) === leg;
    const ice = await this.deps.fetchIce();
    if (!isCurrent()) return;
    await media.start({ role: isCaller ? 'caller' : 'callee', policy: 'relay', ice }, this.#eventsOf(peer, leg));
    if (!isCurrent()) return media.close();
    leg.isStarted = true;
    const { gcid } = this.#state;
    if (isCaller) await media.createOffer();
    else if (leg.offer !== undefined) this.#takeOffer(peer, leg);
    // The other side makes its offer once it knows that this one is ready.
    else if (gcid) this.deps.send(peer, { t: 'join', gcid });
  }

  #onOffer(peer: string, sdp: string) {
    const leg = this.#legs.get(peer);
    if (!leg) return this.#ensureLeg(peer, sdp);
    leg.offer = sdp;
    if (leg.isStarted) this.#takeOffer(peer, leg);
  }

  #takeOffer(peer: string, leg: Leg) {
    const { offer } = leg;
    leg.offer = undefined;
    if (offer !== undefined) this.#describe(peer, leg, () => leg.media.acceptOffer(offer));
  }

  #describe(peer: string, leg: Leg, describe: () => Promise<void>) {
    this.#withLeg(peer, leg, async () => {
      await describe();
      leg.isDescribed = true;
      this.#applyCandidates(leg);
    });
  }

  /** A candidate that is not taken costs nothing: there are others. */
  #applyCandidates(leg: Leg) {
    if (!leg.isDescribed) return;
    for (const candidate of leg.candidates.splice(0)) leg.media.addRemoteIce(candidate).catch(ignoreFailure);
  }

  /** What fails for a leg drops that leg; the call goes on. */
  async #withLeg(peer: string, leg: Leg, work: () => Promise<void>) {
    try {
      await work();
    } catch (error) {
      console.warn('[call] a member could not be connected:', error instanceof Error ? error.message : error);
      if (this.#legs.get(peer) === leg) this.#dropLeg(peer);
    }
  }

  #dropLeg(peer: string) {
    const leg = this.#legs.get(peer);
    if (!leg) return;
    this.#legs.delete(peer);
    leg.media.close();
    this.#set({ connected: this.#state.connected.filter((other) => other !== peer) });
  }

  #eventsOf(peer: string, leg: Leg) {
    const sendIfCurrent = (signal: (gcid: string) => GroupCallSignal) => {
      const { gcid } = this.#state;
      if (this.#legs.get(peer) === leg && this.inCall && gcid) this.deps.send(peer, signal(gcid));
    };
    return {
      onLocalDescription: (sdp: string, t: 'offer' | 'answer') => sendIfCurrent((gcid) => ({ t, gcid, sdp })),
      onLocalIce: ({ candidate, sdpMid, sdpMLineIndex }: CandidateRecord) => {
        if (!candidateAllowed(candidate, 'relay')) return;
        sendIfCurrent((gcid) => ({ t: 'ice', gcid, cand: candidate, mid: sdpMid, idx: sdpMLineIndex }));
      },
      onConnected: () => {
        const { connected } = this.#state;
        if (this.#legs.get(peer) === leg && !connected.includes(peer)) this.#set({ connected: [...connected, peer] });
      },
      onFailed: () => {
        if (this.#legs.get(peer) === leg) this.#dropLeg(peer);
      },
    };
  }
}
