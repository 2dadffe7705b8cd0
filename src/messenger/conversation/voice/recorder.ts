import { createStore } from '#/store';
import type { ChatMedia } from '../../chat/records';

const TICK_MS = 200;
/** A longer note would be too large to send. */
export const MAX_NOTE_MS = 15 * 60 * 1000;
/** How far the finger slides to the left to give up, or upwards to let go without an end. */
const SLIDE = 60;

interface RecorderState {
  isRecording: boolean;
  elapsed: number;
  /** Lifting the finger now throws the recording away. */
  isArmed: boolean;
  /** The recording goes on without the finger. */
  isLocked: boolean;
}

interface RecorderHost {
  /** False where there is nothing to record with. */
  start(): boolean;
  stop(): Promise<ChatMedia | null>;
  cancel(): void;
  /** Called at the moment the recording ends; what it gives sends the note once the phone has handed it over. */
  prepareSend(): (note: ChatMedia) => void;
}

const IDLE: RecorderState = { isRecording: false, elapsed: 0, isArmed: false, isLocked: false };

/** A voice note, recorded for as long as a finger rests on the microphone, or until it is sent once it was locked. */
export function createRecorder(now: () => number = Date.now) {
  const { get, set, patch, subscribe } = createStore(IDLE);
  let host: RecorderHost | null = null;
  let startedAt = 0;
  let timer: ReturnType<typeof setInterval> | undefined;
  /** What an interrupted recording holds. The phone records no more, and the user has yet to decide. */
  let kept: Promise<ChatMedia | null> | null = null;

  const stop = async () => (await host?.stop().catch(() => null)) ?? null;

  async function send(ended: Promise<ChatMedia | null>) {
    const deliver = host?.prepareSend();
    const note = await ended;
    if (note?.b64) deliver?.(note);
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

  /** Turns the microphone off. What was recorded so far waits to be sent or thrown away, like a locked recording. */
  async function interrupt() {
    const { isRecording, isArmed } = get();
    if (!isRecording || kept) return;
    if (isArmed) return finish({ isForced: true });
    clearInterval(timer);
    patch({ isLocked: true });
    const ended = stop();
    kept = ended;
    const note = await ended;
    if (!note?.b64 && kept === ended) finish({ isForced: true, isCancelled: true });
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
    /** What the controls of a locked recording do. */
    sendLocked: () => finish({ isForced: true }),
    cancelLocked: () => finish({ isForced: true, isCancelled: true }),
    /** The page is gone. */
    close: () => finish({ isForced: true, isCancelled: true }),
  };
}

export type Recorder = ReturnType<typeof createRecorder>;
