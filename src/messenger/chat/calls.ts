import { withTimeLimit } from '#/api/http';
import { ignoreFailure } from '#/base/inBackground';
import { growingPauses } from '#/base/wait';
import { type CallEndRecord, CallEngine, LONGEST_WAIT_FOR_CALLER_MS } from '../calls/callEngine';
import { callLabel, callOutcome } from '../calls/callLog';
import type { CallMedia } from '../calls/callMedia.types';
import { type CallState, inCall, initialCallState } from '../calls/callState';
import { GroupCallEngine, initialGroupCallState } from '../calls/groupCallEngine';
import { type CallSignal, callSignalEnvelope, type GroupCallSignal, groupCallSignalEnvelope } from '../core/envelope';
import type { RelaySendOptions } from '../core/relay';
import type { CallHandlers, TileSeams } from '../seams/tileSeams';
import { createCallSignalling } from './callSignalling';
import { type Conversations, shownTime } from './conversations';
import type { EngineContext } from './engineContext';
import type { CallLogEntry } from './records';

/** Takes the call signals that arrive. The caller has dropped offers from people who are not accepted. */
export interface CallSignals {
  /** `text` is the envelope as it came, and `sentAt` when the relay got it, by its own clock. */
  onSignal(peer: string, signal: CallSignal, text: string, sentAt?: number): void;
  onGroupSignal(peer: string, signal: GroupCallSignal, sentAt?: number): void;
}

const rowId = (cid: string) => `call-${cid}`;

/** The signals of a ringing call are kept: if the app ends, the next start rings, or tells that the call was missed. */
export const callTopic = (cid: string) => `call ${cid}`;
/** An offer, and the addresses at which the caller can be reached. */
const MOST_KEPT_SIGNALS = { beginning: '', count: 50 };

export type Calls = ReturnType<typeof createCalls>;

/**
 * An offer that the relay has held for longer than this is a missed call. Its caller gave up after 45 seconds; the rest is
 * for servers whose clocks differ.
 */
const LONGEST_OFFER_DELAY_MS = 3 * 60_000;

/** How often the back end is asked for the relay servers of a call's sound. */
const MOST_ATTEMPTS = 3;
const FIRST_PAUSE_MS = 1000;

/** How long a signed-out messenger waits for the end of its calls to leave. */
const LONGEST_FAREWELL_MS = 1500;

/** Used when the host offers no call media: calls ring, and fail when they are answered. */
const unavailableCallMedia: CallMedia = {
  start: () => Promise.reject(new Error('calls unavailable')),
  createOffer: async () => {},
  acceptOffer: async () => {},
  applyAnswer: async () => {},
  addRemoteIce: async () => {},
  setMuted() {},
  setSpeaker() {},
  close() {},
};

/** With these options the relay sends a push that announces the call, or one that withdraws it. */
function announcement({ t, cid }: CallSignal): RelaySendOptions {
  if (t === 'offer') return { callKind: 'call', cid };
  return t === 'bye' ? { callKind: 'cancel', cid } : {};
}

/** Joins the call engines to the chats. There is one call at a time, of either kind, since all share one microphone. */
export function createCalls(context: EngineContext, conversations: Conversations) {
  const { store, seams, rest, me, now } = context;
  const { messages, callForceRelay, changes } = store;
  const callState = changes.cell(initialCallState);
  const groupCallState = changes.cell(initialGroupCallState);
  const signalling = createCallSignalling(context, {
    isUnderWay: (callId) =>
      (callId === call.state.cid && inCall(call.state)) || (callId === groupCall.state.gcid && groupCall.inCall),
  });

  const createMedia = () => seams().createCallMedia?.() ?? unavailableCallMedia;
  /** Asks again, so that a short loss of the connection does not end the call. */
  async function fetchIce() {
    const pauses = growingPauses(FIRST_PAUSE_MS);
    for (let attempt = 1; attempt < MOST_ATTEMPTS; attempt += 1) {
      const ice = await rest.fetchTurn(context.session().session).catch(ignoreFailure);
      if (ice) return ice;
      await pauses.wait();
    }
    return rest.fetchTurn(context.session().session);
  }

  const call: CallEngine = new CallEngine({
    now: context.now,
    createMedia,
    fetchIce,
    sendSignal(peer, signal) {
      // The caller hears that the line is busy. Here it is a missed call, since nothing has rung.
      if (signal.t === 'busy') fileMissed(peer, signal.cid);
      const isEnd = ['bye', 'decline', 'busy'].includes(signal.t);
      signalling.send(peer, signal.cid, callSignalEnvelope(signal), isEnd, announcement(signal));
      followConnection();
    },
    policyFor: (peer) => ({
      verified: store.safety.get(peer)?.checkedAt !== undefined,
      forceRelay: callForceRelay.get(),
    }),
    isBusy: () => groupCall.inCall,
    onEnded: (record) => fileCall(record),
  });

  const groupCall: GroupCallEngine = new GroupCallEngine({
    send(peer, signal) {
      signalling.send(peer, signal.gcid, groupCallSignalEnvelope(signal), signal.t === 'leave');
      followConnection();
    },
    myId: () => me,
    members: (group) => store.groups.get(group)?.members ?? [],
    createMedia,
    fetchIce,
    isOnline: context.relay.relayIsOnline,
    isBusy: () => inCall(call.state),
    places: store.groupCalls,
    onState(state) {
      const { phase } = groupCallState.get();
      groupCallState.set(state);
      followConnection();
      const { gcid } = state;
      if (gcid && state.phase === 'ringing' && phase !== 'ringing') {
        seams().reportIncomingCall?.(gcid, 'Incoming group call');
      }
    },
  });

  const isCalling = () => inCall(call.state) || call.awaitsCaller || groupCall.state.phase !== 'idle';
  /** In the background the connection stays for as long as there is a call, and until its end has been told. */
  async function followConnection() {
    if (isCalling()) return context.relay.relayKeep(true);
    await signalling.left();
    if (!isCalling()) context.relay.relayKeep(false);
  }

  /** When the calls came that are not filed yet, by the relay's clock where the phone's is not behind it. */
  const offeredAt = new Map<string, number>();

  function fileCall({ cid, peerId, role, endReason, connected, durationMs, endedAt }: CallEndRecord) {
    const direction = role === 'caller' ? 'out' : 'in';
    const outcome = callOutcome(role, endReason, connected);
    const id = rowId(cid);
    const sentAt = outcome === 'missed' ? offeredAt.get(cid) : undefined;
    offeredAt.delete(cid);
    if (messages.has(peerId, id)) return;
    conversations.file(peerId, {
      id,
      text: callLabel(direction, outcome, durationMs),
      out: direction === 'out',
      ts: endedAt,
      ...(sentAt !== undefined && { sentAt }),
      call: { direction, outcome, durationMs },
    });
  }

  function fileMissed(peerId: string, cid: string) {
    fileCall({ cid, peerId, role: 'callee', endReason: 'missed', connected: false, durationMs: 0, endedAt: now() });
  }

  /** How long the relay had a signal, in milliseconds. */
  const delayOf = (sentAt?: number) => (sentAt === undefined ? 0 : rest.clock.now() - sentAt);

  function onOffer(peer: string, offer: CallSignal, sentAt?: number) {
    const { cid } = offer;
    const heldFor = delayOf(sentAt);
    // Where the phone's clock is behind the relay's, the relay's time may lie in the future.
    const isPast = sentAt !== undefined && sentAt <= now();
    if (!offeredAt.has(cid)) offeredAt.set(cid, isPast ? sentAt : now() - heldFor);
    const isOver = heldFor > LONGEST_OFFER_DELAY_MS;
    // A push, or the phone's call screen, may have begun the call before its offer came.
    if (isOver && call.awaitsOffer(cid)) call.onSignal(peer, { t: 'bye', cid });
    if (!isOver || call.knows(cid)) return call.onSignal(peer, offer);
    fileMissed(peer, cid);
    if (!inCall(call.state)) seams().updateNativeCall?.(cid, 'ended');
  }

  /** Keeps the phone's own call screen in step with the call. */
  function showOnPhone({ phase, cid, role, endReason }: CallState) {
    if (!cid) return;
    if (phase === 'ringing' && role === 'callee') seams().reportIncomingCall?.(cid, 'Incoming call');
    else if (phase === 'connecting' || phase === 'connected') seams().updateNativeCall?.(cid, phase);
    else if (phase === 'ended') seams().updateNativeCall?.(cid, phase, endReason ?? undefined);
  }

  call.subscribe((state) => {
    const { phase } = callState.get();
    callState.set(state);
    if (state.phase === phase) return;
    if (state.cid && state.phase !== 'ringing') store.waiting.drop(callTopic(state.cid));
    // There is one call at a time, so to answer this one is to decline a group's.
    if (state.phase === 'connecting' && groupCall.state.phase === 'ringing') groupCall.hangup();
    showOnPhone(state);
    followConnection();
  });

  const actions = {
    setCallForceRelay: (on: boolean) => store.setSetting('callForceRelay', on),

    placeCall: (peer: string) => call.place(peer),
    acceptCall: () => call.accept(),
    hangupCall: () => call.hangup(),
    declineCall: () => call.decline(),
    dismissCall: () => call.reset(),
    setCallMuted: (on: boolean) => call.setMuted(on),
    setCallSpeaker: (on: boolean) => call.setSpeaker(on),

    placeGroupCall(group: string) {
      if (seams().createCallMedia && store.groups.has(group)) groupCall.place(group);
    },
    joinGroupCall() {
      call.decline();
      groupCall.join();
    },
    hangupGroupCall: () => groupCall.hangup(),
    setGroupCallMuted: (on: boolean) => groupCall.setMuted(on),
    setGroupCallSpeaker: (on: boolean) => groupCall.setSpeaker(on),
  };

  /** Whether the call is over and has its row. The phone may still show it, where its end was lost. */
  const isLogged = (cid: string) => messages.ids().some((peer) => messages.has(peer, rowId(cid)));

  const handlers: CallHandlers = {
    onIncomingCallPush(cid, caller) {
      if (!isLogged(cid)) call.pushIncoming(caller, cid);
    },
    onNativeCallAction(cid, action) {
      if (isLogged(cid)) return;
      if (cid === groupCall.state.gcid) {
        if (action === 'accept') actions.joinGroupCall();
        else groupCall.hangup();
        return;
      }
      call.nativeAction(cid, action);
      if (call.awaitsCaller) setTimeout(followConnection, LONGEST_WAIT_FOR_CALLER_MS);
    },
  };
  let registered: TileSeams['registerCallHandlers'];

  return {
    signals: {
      onSignal(peer, signal, text, sentAt) {
        const { t, cid } = signal;
        // A signal of a call that is over, sent again.
        if (messages.has(peer, rowId(cid))) return;
        if (t === 'offer') onOffer(peer, signal, sentAt);
        else call.onSignal(peer, signal);
        if (call.state.phase !== 'ringing' || call.state.cid !== cid || sentAt === undefined) return;
        const id = t === 'ice' ? signal.cand : t;
        store.waiting.hold(callTopic(cid), id, { from: peer, text, sentAt }, MOST_KEPT_SIGNALS);
      },
      onGroupSignal(peer, signal, sentAt) {
        if (seams().createCallMedia) groupCall.incoming(peer, signal, sentAt, delayOf(sentAt));
      },
    } satisfies CallSignals,

    /** Registers the handlers for the phone's own call screen. The host then reports the call that launched the app. */
    register() {
      const { registerCallHandlers } = seams();
      if (registered === registerCallHandlers) return;
      registered = registerCallHandlers;
      registerCallHandlers?.(handlers);
    },

    followMembers: () => groupCall.followMembers(),
    onForeground() {
      call.onForeground();
      groupCall.onForeground();
    },

    /** Ends every call, before a wipe and with the engine. Done once the others have been told, if they can be. */
    async end() {
      call.hangup();
      call.reset();
      groupCall.hangup();
      await withTimeLimit(LONGEST_FAREWELL_MS, signalling.left).catch(ignoreFailure);
    },
    close: signalling.close,

    reads: {
      get callsAvailable() {
        return seams().createCallMedia !== undefined;
      },
      get callForceRelay() {
        return callForceRelay.get();
      },
      get callState() {
        return callState.get();
      },
      get groupCallState() {
        return groupCallState.get();
      },
      callLog: (): CallLogEntry[] =>
        messages
          .ids()
          .flatMap((peerId) =>
            messages.rows(peerId).flatMap((row) => {
              const { id, ts, call } = row;
              return call ? { id: id.replace(/^call-/, ''), peerId, ts, shownAt: shownTime(row), ...call } : [];
            }),
          )
          .sort((a, b) => b.ts - a.ts),
    },

    actions,
  };
}
