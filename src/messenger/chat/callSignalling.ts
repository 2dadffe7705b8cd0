import { RING_TIMEOUT_MS } from '../calls/callState';
import type { DeviceFindings } from '../core/crypto/manager/deviceFindings';
import type { RelaySendOptions } from '../core/relay';
import { type EngineContext, sendQuietly } from './engineContext';

/** Without any sign of the relay for this long after a signal has left, the connection is put to the test. */
const SILENCE_LIMIT_MS = 5000;
/** Time for the old connection to end, which may confirm what left through it. */
const PAUSE_BEFORE_REPEATING_MS = 500;

interface Signal {
  peer: string;
  callId: string;
  envelope: string;
  options: RelaySendOptions;
  /** It tells that the call is over for this phone, so it is of use after the call. */
  isEnd: boolean;
  sentAt: number;
  /** When the relay connection took it. */
  leftAt?: number;
}

interface Settings {
  isUnderWay(callId: string): boolean;
  silenceLimit?: number;
}

/**
 * Carries the signals of calls, in their order for each person. A connection may be dead without knowing it, so what
 * the relay may not have is sent again after a reconnection, for as long as it is of use. The engines take no harm from
 * a signal that arrives twice.
 */
export function createCallSignalling(context: EngineContext, { isUnderWay, silenceLimit }: Settings) {
  const { relay } = context;
  const limit = silenceLimit ?? SILENCE_LIMIT_MS;
  /** What the relay may not have, oldest first. */
  let signals: Signal[] = [];
  /** The last signal being sent to each person. Signals of one call share its device lists. */
  const underWay = new Map<string, { sent: Promise<unknown>; callId: string; findings: DeviceFindings }>();
  let silenceTimer: ReturnType<typeof setTimeout> | undefined;
  let repeatTimer: ReturnType<typeof setTimeout> | undefined;

  const isOfUse = ({ sentAt, isEnd, callId }: Signal) =>
    Date.now() - sentAt < RING_TIMEOUT_MS && (isEnd || isUnderWay(callId));

  function deliver(signal: Signal) {
    // During a call this is often the first sign that the phone has found another network.
    if (!relay.relayIsOnline()) return relay.relayHurry();
    const { peer, callId, envelope, options } = signal;
    const last = underWay.get(peer);
    const findings = last?.callId === callId ? last.findings : {};
    const send = () => context.send(peer, envelope, { ...options, life: RING_TIMEOUT_MS }, undefined, findings);
    const sent = (last ? last.sent.then(send, send) : send()).then(() => {
      signal.leftAt = Date.now();
      silenceTimer ??= setTimeout(breakSilence, limit);
    });
    underWay.set(peer, { sent, callId, findings });
    sendQuietly(sent, 'call');
  }

  /** A connection that is alive ends properly and so confirms what left; one that is dead makes way for another. */
  function breakSilence() {
    silenceTimer = undefined;
    signals = signals.filter(isOfUse);
    if (signals.some(({ leftAt }) => leftAt !== undefined) && relay.relayIsOnline()) relay.relayRenew();
  }

  function repeat() {
    signals = signals.filter(isOfUse);
    for (const signal of signals) deliver(signal);
  }

  const stops = [
    relay.subscribeTaken(({ from, until }) => {
      const isTaken = ({ leftAt }: Signal) => leftAt !== undefined && leftAt >= from && leftAt <= until;
      signals = signals.filter((signal) => !isTaken(signal));
    }),
    relay.subscribeOnline(() => {
      clearTimeout(repeatTimer);
      const hasWaited = signals.every(({ leftAt }) => leftAt === undefined);
      if (hasWaited) repeat();
      else repeatTimer = setTimeout(repeat, PAUSE_BEFORE_REPEATING_MS);
    }),
  ];

  return {
    send(peer: string, callId: string, envelope: string, isEnd: boolean, options: RelaySendOptions = {}) {
      // Nothing else of a call is of use to somebody who hears that it is over.
      if (isEnd) signals = signals.filter((signal) => signal.peer !== peer || signal.callId !== callId);
      const signal: Signal = { peer, callId, envelope, options, isEnd, sentAt: Date.now() };
      signals.push(signal);
      deliver(signal);
    },

    /** Done once everything that was sent until now has left, or can't. */
    left: () => Promise.all([...underWay.values()].map(({ sent }) => sent.catch(() => {}))),

    close() {
      clearTimeout(silenceTimer);
      clearTimeout(repeatTimer);
      for (const stop of stops) stop();
    },
  };
}
