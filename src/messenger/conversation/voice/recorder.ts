import { createStore } from '#/base/store';
import type { ChatMedia } from '../../core/media';

const TICK_MS = 200;
/** Shorter ones come from a touch by mistake. */
const MIN_NOTE_MS = 400;
/** A longer note would be too large to send. */
export const MAX_NOTE_MS = 15 * 60 * 1000;
/** How far, in points, a finger slides to the left to cancel, or upwards to lock the recording. */
const SLIDE = 60;

interface RecorderState {
  isRecording: boolean;
  elapsed: number;
  /** Lifting the finger now cancels the recording. */
  isArmed: boolean;
  /** The recording goes on without the finger. */
  isLocked: boolean;
}

interface RecorderHost {
  /** False where there is nothing to record with. */
  start(): boolean;
  stop(): Promise<ChatMedia | null>;
  cancel(): void;
  /** Called when the recording ends. Gives the function that sends the note; null where there is none worth sending. */
  prepareSend(): (note: ChatMedia | null) => void;
}

const IDLE: RecorderState = { isRecording: false, elapsed: 0, isArmed: false, isLocked: false };

/** Records a voice note while a finger rests on the microphone or, once locked, until it is sent or cancelled. */
export function createRecorder(now: () => number = Date.now) {
  const { get, set, patch, subscribe } = createStore(IDLE);
  let host: RecorderHost | null = null;
  let startedAt = 0;
  let timer: ReturnType<typeof setInterval> | undefined;
  /** The note of an interrupted recording, which the user can still send or cancel. */
  let kept: Promise<ChatMedia | null> | null = null;

  async function stop() {
    const note = (await host?.stop().catch(() => null)) ?? null;
    const isWorthSending = note?.b64 && (note.durationMs ?? MIN_NOTE_MS) >= MIN_NOTE_MS;
    return isWorthSending ? note : null;
  }

  async function send(ended: Promise<ChatMedia | null>) {
    const deliver = host?.prepareSend();
    deliver?.(await ended);
  }

  function finish({ isForced = false, isCancelled = false } = {}) {
    const { isRecording, isArmed, isLocked } = get();
    if (!isForced && isLocked) return;
    clearInterval(timer);
    const ended = kept;
    kept = null;
    set(IDLE);
    if (!isRecording) return;
    if (!isArmed && !isCancelled) void send(ended ?? stop());
    else if (!ended) host?.cancel();
  }

  /** Turns the microphone off. The user can send or cancel what was recorded so far, as with a locked recording. */
  async function interrupt() {
    const { isRecording, isArmed } = get();
    if (!isRecording || kept) return;
    if (isArmed) return finish({ isForced: true });
    clearInterval(timer);
    patch({ isLocked: true });
    const ended = stop();
    kept = ended;
    const note = await ended;
    if (!note && kept === ended) finish({ isForced: true, isCancelled: true });
  }

  return {
    get,
    subscribe,
    attach(next: RecorderHost) {
      host = next;
    },
    press() {
      if (get().isLocked) return;
      clearInterval(timer);
      if (!host?.start()) return;
      startedAt = now();
      set({ ...IDLE, isRecording: true });
      timer = setInterval(() => {
        const elapsed = now() - startedAt;
        patch({ elapsed });
        if (elapsed >= MAX_NOTE_MS) void interrupt();
      }, TICK_MS);
    },
    move(dx: number, dy: number) {
      const { isRecording, isArmed, isLocked } = get();
      if (!isRecording || isLocked) return;
      if (dy < -SLIDE) patch({ isLocked: true, isArmed: false });
      else if (isArmed !== dx < -SLIDE) patch({ isArmed: dx < -SLIDE });
    },
    release: () => finish(),
    interrupt,
    /** For the buttons of a locked recording. */
    sendLocked: () => finish({ isForced: true }),
    cancelLocked: () => finish({ isForced: true, isCancelled: true }),
    /** For a page that is removed. */
    close: () => finish({ isForced: true, isCancelled: true }),
  };
}

export type Recorder = ReturnType<typeof createRecorder>;
