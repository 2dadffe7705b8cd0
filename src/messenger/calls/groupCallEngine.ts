import { ignoreFailure } from '#/base/inBackground';
import { log } from '#/base/log';
import type { GroupCallSignal } from '../core/envelope';
import { newCallId } from '../core/messages';
import type { CallMedia, CandidateRecord } from './callMedia.types';
import { RING_TIMEOUT_MS } from './callState';
import { candidateAllowed } from './icePolicy';

export interface GroupCallState {
  phase: 'idle' | 'ringing' | 'connected' | 'ended';
  gcid: string | null;
  groupId: string | null;
  /** Other members known to be in the call, in the order of their appearance. */
  participants: string[];
  /** Participants whose connection is up. */
  connected: string[];
}

export const initialGroupCallState: GroupCallState = {
  phase: 'idle',
  gcid: null,
  groupId: null,
  participants: [],
  connected: [],
};

/** The audio connection to one other member. */
interface Leg {
  media: CallMedia;
  isStarted: boolean;
  /** Candidates can be added only after the peer's description. */
  isDescribed: boolean;
  /** An offer that arrived before the media had started. */
  offer?: string;
  isAnswered?: boolean;
  madeAt: number;
}

/** The call that a member is in. */
export interface CallPlace {
  gcid: string;
  groupId: string;
  until: number;
}

/** A member whose connection was lost, or could not be made, is called again after this pause. */
const RETRY_PAUSE_MS = 2000;
const KEPT_CANDIDATES = 100;
/** An invitation that was on its way for longer does not ring. */
const LONGEST_RING_DELAY_MS = 5 * 60_000;
/** A phone that dies during a call does not say that it leaves: so long after it has joined, it counts as gone. */
const LONGEST_STAY_MS = 60 * 60_000;
/** The same for a phone to which no connection came about. */
const LONGEST_CONNECTING_MS = 10_000;
const ANSWER_CHECK_MS = 1000;
const REMEMBERED_TURNS = 100;

export interface GroupCallEngineDeps {
  send(peer: string, signal: GroupCallSignal): void;
  myId(): string;
  members(groupId: string): string[];
  createMedia(): CallMedia;
  fetchIce(): Promise<{ iceServers: object[] }>;
  isOnline(): boolean;
  /** Whether a call of the other kind is using the microphone. */
  isBusy?(): boolean;
  onState(state: GroupCallState): void;
  /**
   * Where the other members are, so that a call that has rung in vain, or was left, can be joined, also when the app has
   * ended since.
   */
  places: {
    get(member: string): CallPlace | undefined;
    set(member: string, place: CallPlace): void;
    delete(member: string): void;
    entries(): Iterable<[member: string, place: CallPlace]>;
  };
}

/**
 * Runs a call between the members of one group. Each phone has a leg to every other one; on each, the side with the
 * smaller user id makes the offer. All sound goes through relay servers.
 */
export class GroupCallEngine {
  private current = initialGroupCallState;
  private readonly legs = new Map<string, Leg>();
  /** Candidates that their leg has not taken yet, by member. Some overtake the offer that makes the leg. */
  private readonly candidates = new Map<string, CandidateRecord[]>();
  /** Offers made in this call. One that comes again must not replace the connection that it has led to. */
  private readonly offers = new Set<string>();
  /**
   * When each member last joined or left a call, and when this one left. What others sent before that is out of date,
   * since signals may be delayed, and an invitation to a call that has rung here does not ring again.
   */
  private readonly turns = new Map<string, number>();
  private isMuted = false;
  private ringTimer: ReturnType<typeof setTimeout> | undefined;
  private ringsUntil = 0;

  constructor(private readonly deps: GroupCallEngineDeps) {}

  get state(): GroupCallState {
    return this.current;
  }

  get inCall() {
    return this.current.phase === 'connected';
  }

  /** Joins the call that the group has, or else begins one. */
  place(groupId: string) {
    if (this.inCall || this.current.phase === 'ringing' || this.deps.isBusy?.()) return;
    this.isMuted = false;
    const callOf = (member: string) => {
      const place = this.deps.places.get(member);
      return place?.groupId === groupId && place.until > Date.now() ? place.gcid : undefined;
    };
    const others = this.othersIn(groupId);
    const present = others.map(callOf).find(Boolean);
    if (!present) return this.begin(groupId);
    const participants = others.filter((member) => callOf(member) === present);
    // If the app ended during the call, the others still hold its old connections.
    this.tellOthers(groupId, { t: 'leave', gcid: present });
    this.enter(present, groupId, participants);
    this.awaitAnswer(groupId);
  }

  /**
   * The phones of all participants answer. If none does, their call is over, and a new one begins. Time counts only with
   * a connection, and once the user has allowed the microphone.
   */
  private awaitAnswer(groupId: string, rest = LONGEST_CONNECTING_MS) {
    this.ringTimer = setTimeout(() => {
      const counts = this.deps.isOnline() && [...this.legs.values()].every(({ isStarted }) => isStarted);
      const left = counts ? rest - ANSWER_CHECK_MS : rest;
      if (left > 0) return this.awaitAnswer(groupId, left);
      for (const member of this.current.participants) {
        this.dropLeg(member);
        this.deps.places.delete(member);
      }
      this.begin(groupId);
    }, ANSWER_CHECK_MS);
  }

  private begin(groupId: string) {
    const gcid = newCallId();
    this.set({ ...initialGroupCallState, phase: 'connected', gcid, groupId });
    this.tellOthers(groupId, { t: 'invite', gcid, g: groupId });
  }

  join() {
    const { phase, gcid, groupId, participants } = this.current;
    if (phase !== 'ringing' || !gcid || !groupId || this.deps.isBusy?.()) return;
    this.isMuted = false;
    this.enter(gcid, groupId, participants);
  }

  /** Declines a call that is ringing, too. */
  hangup() {
    const { phase, gcid, groupId } = this.current;
    if (phase === 'idle' || phase === 'ended') return;
    if (gcid && groupId) this.tellOthers(groupId, { t: 'leave', gcid });
    this.end();
  }

  /** Disconnects members who were removed from the group. */
  followMembers() {
    const { phase, gcid, groupId, participants } = this.current;
    // Also called when a call has ended.
    if (!groupId || !gcid || phase === 'ended') return;
    const members = this.deps.members(groupId);
    if (!members.includes(this.deps.myId())) {
      // The group's own list of members may be gone by now.
      for (const peer of participants) this.deps.send(peer, { t: 'leave', gcid });
      return this.end();
    }
    for (const peer of participants) if (!members.includes(peer)) this.onLeft(peer);
  }

  /** Timers stand still while the app is in the background, so the ringing may be overdue when it comes back. */
  onForeground() {
    if (this.current.phase === 'ringing' && Date.now() >= this.ringsUntil) this.end();
  }

  /** Also applies to members who join later. */
  setMuted(on: boolean) {
    this.isMuted = on;
    for (const { media } of this.legs.values()) media.setMuted(on);
  }

  setSpeaker(on: boolean) {
    for (const { media } of this.legs.values()) media.setSpeaker(on);
  }

  /** `sentAt` orders the signals of one member; `heldFor` is how long this one was on its way, in milliseconds. */
  incoming(sender: string, signal: GroupCallSignal, sentAt = Date.now(), heldFor = 0) {
    const turn = this.turns.get(`${signal.gcid} ${sender}`) ?? 0;
    // Whoever joins anew leaves first, perhaps in the same millisecond.
    if (sentAt < turn || (sentAt === turn && signal.t === 'leave')) return;
    if (signal.t === 'join' || signal.t === 'leave') this.noteTurn(sender, signal.gcid, sentAt);
    this.notePlace(sender, signal, heldFor);
    if (signal.t === 'invite') return this.onInvitation(sender, signal.gcid, signal.g, heldFor);
    const { gcid, groupId } = this.current;
    if (!groupId || signal.gcid !== gcid || !this.othersIn(groupId).includes(sender)) return;
    if (this.inCall && signal.t !== 'leave') clearTimeout(this.ringTimer);
    switch (signal.t) {
      case 'join':
        this.addParticipant(sender);
        if (this.inCall) this.ensureLeg(sender);
        return;
      case 'leave':
        this.onLeft(sender);
        return;
      case 'offer':
        if (this.inCall && sender < this.deps.myId()) this.onOffer(sender, signal.sdp);
        return;
      case 'answer': {
        const leg = this.legs.get(sender);
        if (!leg?.isStarted || leg.isAnswered) return;
        leg.isAnswered = true;
        this.describe(sender, leg, () => leg.media.applyAnswer(signal.sdp));
        return;
      }
      case 'ice': {
        const candidates = this.candidates.get(sender) ?? [];
        if (!this.inCall || candidates.length === KEPT_CANDIDATES) return;
        candidates.push({ candidate: signal.cand, sdpMid: signal.mid, sdpMLineIndex: signal.idx });
        this.candidates.set(sender, candidates);
        this.applyCandidates(sender);
      }
    }
  }

  /**
   * Two members may call their group at the same moment. The call with the greater id stands, as between two people: it
   * takes the place of one that rings, and of an own call that is still empty.
   */
  private onInvitation(sender: string, gcid: string, group: string, heldFor: number) {
    if (this.deps.isBusy?.() || !this.othersIn(group).includes(sender)) return;
    if (heldFor > LONGEST_RING_DELAY_MS || this.turns.has(`${gcid} ${this.deps.myId()}`)) return;
    // The sender has left the present call, since members are in one call at a time; the signal may be delayed.
    if (gcid > (this.current.gcid ?? gcid)) this.onLeft(sender);
    const { groupId, participants, gcid: present } = this.current;
    // A ringing call has at least one participant, its caller.
    const isJoined = participants.length > (this.inCall ? 0 : 1);
    if (present && (groupId !== group || gcid <= present || isJoined)) return;
    if (!present || !this.inCall) return this.ring(gcid, group, sender);
    this.tellOthers(group, { t: 'leave', gcid: present });
    this.enter(gcid, group, [sender]);
  }

  private notePlace(member: string, signal: GroupCallSignal, heldFor: number) {
    const { t, gcid } = signal;
    const { places } = this.deps;
    if (t === 'leave' && places.get(member)?.gcid === gcid) places.delete(member);
    if (t !== 'invite' && t !== 'join') return;
    const known = [this.current, ...[...places.entries()].map(([, place]) => place)].find((call) => call.gcid === gcid);
    const groupId = t === 'invite' ? signal.g : known?.groupId;
    if (!groupId || !this.othersIn(groupId).includes(member)) return;
    places.set(member, { gcid, groupId, until: Date.now() + LONGEST_STAY_MS - heldFor });
  }

  /** The caller's phone may end without a word, so the ringing ends by itself. The call of the others goes on. */
  private ring(gcid: string, groupId: string, caller: string) {
    clearTimeout(this.ringTimer);
    this.ringsUntil = Date.now() + RING_TIMEOUT_MS;
    this.ringTimer = setTimeout(() => this.end(), RING_TIMEOUT_MS);
    this.set({ ...initialGroupCallState, phase: 'ringing', gcid, groupId, participants: [caller] });
  }

  private enter(gcid: string, groupId: string, participants: string[]) {
    clearTimeout(this.ringTimer);
    this.set({ ...initialGroupCallState, phase: 'connected', gcid, groupId, participants });
    this.tellOthers(groupId, { t: 'join', gcid });
    for (const peer of participants) this.ensureLeg(peer);
  }

  /** Stops ringing when the last participant has left. */
  private onLeft(peer: string) {
    this.dropLeg(peer);
    const { phase, participants } = this.current;
    const left = participants.filter((other) => other !== peer);
    if (left.length === participants.length) return;
    this.set({ participants: left });
    if (phase === 'ringing' && left.length === 0) this.end();
  }

  private end() {
    clearTimeout(this.ringTimer);
    const { gcid, connected } = this.current;
    if (gcid) this.noteTurn(this.deps.myId(), gcid, Date.now());
    for (const [peer, { media, madeAt }] of this.legs) {
      media.close();
      if (!connected.includes(peer) && Date.now() - madeAt > LONGEST_CONNECTING_MS) this.deps.places.delete(peer);
    }
    this.legs.clear();
    this.candidates.clear();
    this.offers.clear();
    this.set({ phase: 'ended' });
    this.set(initialGroupCallState);
  }

  private set(change: Partial<GroupCallState>) {
    this.current = { ...this.current, ...change };
    this.deps.onState(this.current);
  }

  private noteTurn(member: string, gcid: string, at: number) {
    this.turns.set(`${gcid} ${member}`, at);
    for (const oldest of [...this.turns.keys()].slice(0, -REMEMBERED_TURNS)) this.turns.delete(oldest);
  }

  private othersIn(groupId: string) {
    return this.deps.members(groupId).filter((member) => member && member !== this.deps.myId());
  }

  private tellOthers(groupId: string, signal: GroupCallSignal) {
    for (const member of this.othersIn(groupId)) this.deps.send(member, signal);
  }

  private addParticipant(peer: string) {
    const { participants } = this.current;
    if (!participants.includes(peer)) this.set({ participants: [...participants, peer] });
  }

  private ensureLeg(peer: string, offer?: string) {
    if (this.legs.has(peer)) return;
    this.addParticipant(peer);
    const leg: Leg = {
      media: this.deps.createMedia(),
      isStarted: false,
      isDescribed: false,
      offer,
      madeAt: Date.now(),
    };
    this.legs.set(peer, leg);
    this.withLeg(
      peer,
      leg,
      () => this.setUp(peer, leg),
      () => this.retryLater(peer, leg.offer),
    );
  }

  private async setUp(peer: string, leg: Leg) {
    const { media } = leg;
    const isCaller = this.deps.myId() < peer;
    const isCurrent = () => this.legs.get(peer) === leg;
    const ice = await this.deps.fetchIce();
    if (!isCurrent()) return;
    try {
      await media.start({ role: isCaller ? 'caller' : 'callee', policy: 'relay', ice }, this.eventsOf(peer, leg));
    } catch (error) {
      // All legs share one microphone: without it the user would be in a call without sound.
      if (isCurrent() && ![...this.legs.values()].some(({ isStarted }) => isStarted)) this.hangup();
      throw error;
    }
    if (!isCurrent()) return media.close();
    // The microphone was opened anew where this is the only leg.
    if (this.isMuted) media.setMuted(true);
    leg.isStarted = true;
    const { gcid } = this.current;
    if (isCaller) await media.createOffer();
    else if (leg.offer !== undefined) this.takeOffer(peer, leg);
    // The other side makes its offer, also where it does not know yet that this one is in the call.
    else if (gcid) this.deps.send(peer, { t: 'join', gcid });
  }

  private onOffer(peer: string, sdp: string) {
    const offer = `${peer} ${sdp}`;
    if (this.offers.has(offer)) return;
    this.offers.add(offer);
    // A second offer means that the member has made a new connection.
    if (this.legs.get(peer)?.isDescribed) this.dropLeg(peer);
    const leg = this.legs.get(peer);
    if (!leg) return this.ensureLeg(peer, sdp);
    leg.offer = sdp;
    if (leg.isStarted) this.takeOffer(peer, leg);
  }

  private takeOffer(peer: string, leg: Leg) {
    const { offer } = leg;
    leg.offer = undefined;
    if (offer !== undefined) this.describe(peer, leg, () => leg.media.acceptOffer(offer));
  }

  private describe(peer: string, leg: Leg, describe: () => Promise<void>) {
    this.withLeg(peer, leg, async () => {
      await describe();
      leg.isDescribed = true;
      this.applyCandidates(peer);
    });
  }

  /** A rejected candidate is ignored, since there are others. */
  private applyCandidates(peer: string) {
    const leg = this.legs.get(peer);
    if (!leg?.isDescribed) return;
    for (const candidate of this.candidates.get(peer)?.splice(0) ?? []) {
      leg.media.addRemoteIce(candidate).catch(ignoreFailure);
    }
  }

  /** A failure drops the leg; the call continues. */
  private async withLeg(peer: string, leg: Leg, work: () => Promise<void>, onFailed = () => {}) {
    try {
      await work();
    } catch (error) {
      log.warn('call', 'a member could not be connected', error);
      if (this.legs.get(peer) !== leg) return;
      this.dropLeg(peer);
      onFailed();
    }
  }

  private dropLeg(peer: string) {
    const leg = this.legs.get(peer);
    if (!leg) return;
    this.legs.delete(peer);
    this.candidates.delete(peer);
    leg.media.close();
    this.set({ connected: this.current.connected.filter((other) => other !== peer) });
  }

  /** A member whose connection was lost, or could not be made, is still in the call, and so is called again. */
  private retryLater(peer: string, offer?: string) {
    const { gcid } = this.current;
    setTimeout(() => {
      const { participants } = this.current;
      if (this.inCall && this.current.gcid === gcid && participants.includes(peer)) this.ensureLeg(peer, offer);
    }, RETRY_PAUSE_MS);
  }

  private eventsOf(peer: string, leg: Leg) {
    const sendIfCurrent = (signal: (gcid: string) => GroupCallSignal) => {
      const { gcid } = this.current;
      if (this.legs.get(peer) === leg && this.inCall && gcid) this.deps.send(peer, signal(gcid));
    };
    return {
      onLocalDescription: (sdp: string, t: 'offer' | 'answer') => sendIfCurrent((gcid) => ({ t, gcid, sdp })),
      onLocalIce: ({ candidate, sdpMid, sdpMLineIndex }: CandidateRecord) => {
        if (!candidateAllowed(candidate, 'relay')) return;
        sendIfCurrent((gcid) => ({ t: 'ice', gcid, cand: candidate, mid: sdpMid, idx: sdpMLineIndex }));
      },
      onConnected: () => {
        const { connected } = this.current;
        if (this.legs.get(peer) === leg && !connected.includes(peer)) this.set({ connected: [...connected, peer] });
      },
      onFailed: () => {
        if (this.legs.get(peer) !== leg) return;
        this.dropLeg(peer);
        this.retryLater(peer);
      },
    };
  }
}
