import type { LivenessRecording } from '#/api/auth';
import { createStore } from '#/base/store';
import { within } from '#/base/wait';
import type { Recording, VideoCamera } from '#/platform/camera.types';
import { vibrate } from '#/platform/feedback';
import { deleteFile, fileUri } from '#/platform/files';
import { analyseFace, type FaceBox } from '#/platform/native/idCheck';
import { createAnalysisLoop } from './analysisLoop';
import type { CameraGate } from './cameraGate';
import { faceInPlace, pickTurns, TURN_TIMEOUT_MS, type Turn, type TurnChallenge, turnProgress } from './captureRules';
import { createTimers } from './timers';

export const RUN_TIMEOUT_MS = 80_000;
const RETRY_NOTE_MS = 2200;
/** How long a turn takes where the phone cannot follow the head. */
const TIMED_TURN_MS = 2500;
const TURN_DONE_PAUSE_MS = 700;
const WATCHDOG_MS = 200;
const STOP_DELAY_MS = 400;
/** A recording that has not begun, or given its file, by then never will. */
const START_LIMIT_MS = 5000;
const FILE_LIMIT_MS = 10_000;
/** Readings in a row that decide whether the face is in place. */
const SURE_READINGS = 2;

/** People turning their heads cannot look at the screen. */
const DONE_BUZZ_MS = 40;

type LivenessPhase = 'align' | 'turns' | 'saving';

interface LivenessState {
  phase: LivenessPhase;
  isCameraReady: boolean;
  isFaceFound: boolean;
  /** The current turn, counted from 0. */
  turn: number;
  isTurnDone: boolean;
  /** How much of the turn the head has made, from 0 to 1. */
  progress: number;
  /** The user is being told that something starts over. */
  isRetrying: boolean;
}

/** One try at the whole video. What the camera still says of an earlier one changes nothing. */
interface Run {
  /** Settles when the recording runs, or will not. */
  recording?: Promise<Recording | undefined>;
  hasEnded: boolean;
}

/** Records three head turns without sound, each as soon as the one before is made. */
export function createLivenessCapture(
  gate: CameraGate,
  canRead: boolean,
  handBack: (recording: LivenessRecording) => void,
  challenge: TurnChallenge = pickTurns(),
) {
  const {
    get,
    patch: set,
    subscribe,
  } = createStore<LivenessState>({
    phase: 'align',
    isCameraReady: false,
    isFaceFound: !canRead,
    turn: 0,
    isTurnDone: false,
    progress: 0,
    isRetrying: false,
  });
  const timers = createTimers();
  let camera: VideoCamera | null = null;
  let run: Run | null = null;
  let runStartedAt = 0;
  let turnStartedAt = 0;
  /** Above 0: readings in a row with the face in place; below: without. */
  let streak = 0;

  const analysisLoop = createAnalysisLoop({
    gate,
    quality: 70,
    restMs: 80,
    failedRestMs: 300,
    analyse: analyseFace,
    onReading: (faces) => (get().phase === 'align' ? align(faces) : follow(faces)),
  });

  function read() {
    if (canRead && camera && get().phase !== 'saving') analysisLoop.start(camera);
    else analysisLoop.stop();
  }

  function enter(phase: LivenessPhase, changes: Partial<LivenessState> = {}) {
    timers.clear();
    set({ phase, isRetrying: false, ...changes });
    read();
  }

  function align(faces: FaceBox[]) {
    const isInPlace = faceInPlace(faces);
    streak = isInPlace ? Math.max(streak, 0) + 1 : Math.min(streak, 0) - 1;
    if (Math.abs(streak) >= SURE_READINGS) set({ isFaceFound: isInPlace });
  }

  function follow(faces: FaceBox[]) {
    const { turn, isTurnDone } = get();
    if (!isTurnDone) advance(turnProgress(challenge[turn] as Turn, faces));
  }

  function advance(progress: number) {
    const isTurnDone = progress >= 1;
    set({ progress, isTurnDone });
    if (!isTurnDone) return;
    vibrate(DONE_BUZZ_MS);
    timers.after(TURN_DONE_PAUSE_MS, nextTurn);
  }

  function nextTurn() {
    const turn = get().turn + 1;
    if (turn < challenge.length) beginTurn(turn);
    else save();
  }

  function beginTurn(turn: number, isRetrying = false) {
    turnStartedAt = Date.now();
    set({ turn, isTurnDone: false, progress: 0, isRetrying });
  }

  function save() {
    enter('saving');
    timers.after(STOP_DELAY_MS, () => stopRecording(run));
    timers.after(FILE_LIMIT_MS, () => abandon(true));
  }

  function turnWatchdog() {
    if (get().isTurnDone) return;
    const now = Date.now();
    if (now - runStartedAt > RUN_TIMEOUT_MS) {
      abandon();
    } else if (!canRead) {
      advance(Math.min(1, (now - turnStartedAt) / TIMED_TURN_MS));
    } else if (now - turnStartedAt >= TURN_TIMEOUT_MS) {
      beginTurn(get().turn, true);
      timers.after(RETRY_NOTE_MS, () => set({ isRetrying: false }));
    }
  }

  /** Back to the beginning: the video so far is worth nothing. */
  function abandon(isRetrying = false) {
    const abandoned = run;
    run = null;
    enter('align', { isRetrying });
    stopRecording(abandoned);
  }

  async function stopRecording(stopped: Run | null) {
    if (!stopped || stopped.hasEnded) return;
    // A recording that is still about to begin is stopped as soon as it has.
    await gate.runWhilePresent('stopRecording', async () => (await stopped.recording)?.stop());
  }

  function start() {
    const { phase, isFaceFound } = get();
    if (phase !== 'align' || !isFaceFound || !camera || !gate.isOpen()) return;
    runStartedAt = Date.now();
    enter('turns');
    beginTurn(0);
    timers.every(WATCHDOG_MS, turnWatchdog);
    record(camera);
  }

  function record(by: VideoCamera) {
    const mine: Run = { hasEnded: false };
    const isCurrent = () => run === mine;
    run = mine;
    const onFinished = (path: string) => {
      mine.hasEnded = true;
      if (isCurrent() && get().phase === 'saving') return deliver(fileUri(path));
      deleteFile(fileUri(path));
      if (isCurrent()) abandon(true);
    };
    const onFailed = () => {
      mine.hasEnded = true;
      if (isCurrent()) abandon();
    };
    mine.recording = gate.run('startRecording', () => by.startRecording({ onFinished, onFailed }));
    within(START_LIMIT_MS, mine.recording).then((recording) => {
      if (!recording && isCurrent()) abandon(true);
    });
  }

  function deliver(uri: string) {
    run = null;
    timers.clear();
    handBack({ uri, type: 'video/mp4', fileName: `liveness-${Date.now()}.mp4`, challenge });
  }

  return {
    get,
    subscribe,
    challenge,
    /** The camera's picture is there, for the first time or again. */
    cameraReady(next: VideoCamera) {
      camera = next;
      gate.set('ready', true);
      set({ isCameraReady: true });
      read();
    },
    start,
    /** The screen is being left. A recording that runs is dropped. */
    leave() {
      const left = run;
      run = null;
      timers.clear();
      stopRecording(left);
    },
    /** The screen is gone. */
    close() {
      run = null;
      camera = null;
      timers.clear();
      analysisLoop.stop();
    },
  };
}

export type LivenessCapture = ReturnType<typeof createLivenessCapture>;
