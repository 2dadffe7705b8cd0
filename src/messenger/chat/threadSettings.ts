/*
 * Holds the settings of each thread and the typing notices in both directions. Settings live in
 * the store, whereas typing times are kept in memory and end by the clock. Since passing time
 * notifies nobody, forgetTyping has to run regularly for a notice to disappear from screens.
 */
import { subjectEnvelope, typingEnvelope } from '../core/envelope';
import { type EngineContext, sendQuietly } from './engineContext';
import { noteRead } from './store/watch';

const TYPING_PAUSE_MS = 3000;
/**
 * Twice the sending pause: a peer who keeps typing is told again after 3 seconds, well before the
 * notice ends.
 */
const TYPING_SHOWN_MS = 6000;

export type ThreadSettings = ReturnType<typeof createThreadSettings>;

/** Per thread: archived, muted, disappearing timer, subject, and whether the peer is typing. */
export function createThreadSettings(context: EngineContext) {
  const { store, now } = context;
  const { archived, muted, timers, groupTimers, subjects, changes } = store;
  const typingUntil = new Map<string, number>();
  const typingToldAt = new Map<string, number>();
  const isTyping = (peer: string) => (typingUntil.get(peer) ?? 0) > now();

  function peerStopped(peer: string) {
    // Tells listeners only if a notice was there, so calling it for a peer who isn't typing draws
    // nothing anew.
    if (typingUntil.delete(peer)) changes.tell();
  }

  return {
    peerTypes(peer: string) {
      typingUntil.set(peer, now() + TYPING_SHOWN_MS);
      changes.tell();
    },

    peerStopped,

    /** Run every two seconds: removes typing notices that are over. */
    forgetTyping() {
      // Deleting entries while going through a map's keys is allowed and skips none of the others.
      for (const peer of typingUntil.keys()) if (!isTyping(peer)) peerStopped(peer);
    },

    reads: {
      isArchived: (thread: string) => archived.has(thread),
      isThreadMuted: (thread: string) => muted.has(thread),
      timerFor: (peer: string) => timers.get(peer) ?? 0,
      groupTimerFor: (group: string) => groupTimers.get(group) ?? 0,
      subjectFor: (peer: string) => subjects.get(peer),
      typingFor(peer: string) {
        const read = isTyping(peer);
        // The check compares the answer, not the end time, so another notice from a peer already
        // shown as typing leaves the watched value as it is.
        noteRead(() => isTyping(peer) === read);
        return read;
      },
    },

    actions: {
      archiveThread: (thread: string) => archived.set(thread, true),
      unarchiveThread: (thread: string) => archived.delete(thread),
      muteThread: (thread: string) => muted.set(thread, true),
      unmuteThread: (thread: string) => muted.delete(thread),
      setTimer: (peer: string, seconds: number) => timers.set(peer, seconds),
      setGroupTimer: (group: string, seconds: number) => groupTimers.set(group, seconds),

      setSubject(peer: string, subject: string | null) {
        if (!peer) return;
        // The later one counts on both phones, and the peer's clock may be ahead.
        const ts = Math.max(now(), (subjects.get(peer)?.ts ?? 0) + 1);
        subjects.set(peer, { origin: 'hand', subject, ts, by: 'me' });
        sendQuietly(context.send(peer, subjectEnvelope('hand', subject, ts)), 'subject');
      },

      async sendTyping(peer: string) {
        if (!peer || now() - (typingToldAt.get(peer) ?? 0) < TYPING_PAUSE_MS) return;
        // Noted before the setting is awaited, so a second keystroke meanwhile is turned away. The
        // pause also runs when the indicator is off.
        typingToldAt.set(peer, now());
        if (await store.isOn('typingIndicator'))
          sendQuietly(context.send(peer, typingEnvelope(), { life: 0 }), 'typing');
      },
    },
  };
}
