import type { CapturedFile } from '#/api/auth';
import { createStore } from '#/base/store';
import { within } from '#/base/wait';
import type { Photo, PhotoCamera } from '#/platform/camera.types';
import { deleteFile, fileUri } from '#/platform/files';
import { analyseDocument, type CropBox } from '#/platform/native/idCheck';
import { compressPhotoCropped } from '#/platform/native/mediaPicker';
import { createAnalysisLoop } from './analysisLoop';
import type { CameraGate } from './cameraGate';
import {
  cropAround,
  PASSPORT_STEADY_READINGS,
  type PassportVerdict,
  passportVerdict,
  type Size,
  viewBoxToPhoto,
} from './captureRules';
import { createTimers } from './timers';

/** The shape of a passport's photo page. */
export const PAGE = { width: 330, height: 232 };
export const MANUAL_SHUTTER_MS = 20_000;
/** A camera that takes longer for one photo has failed. */
const PHOTO_LIMIT_MS = 10_000;

export interface Shot extends Size {
  uri: string;
  /** What the phone read last before the photo. */
  verdict: PassportVerdict | null;
}

type DocumentCapturePhase = 'camera' | 'saving' | 'review';

export interface DocumentCaptureState {
  phase: DocumentCapturePhase;
  verdict: PassportVerdict | null;
  /** Good readings in a row. */
  steadyCount: number;
  /** The shutter may be used although the picture is not steady. */
  isManualAllowed: boolean;
  shot: Shot | null;
  view: View | null;
}

/** The camera's place on the screen, once that is measured, and the frame in its middle. */
interface View {
  area: Size;
  frame: Size;
}

function frameBox({ area, frame }: View): CropBox {
  const across = frame.width / area.width / 2;
  const down = frame.height / area.height / 2;
  return { left: 0.5 - across, top: 0.5 - down, right: 0.5 + across, bottom: 0.5 + down };
}

/** Takes the photo of a passport by itself once the picture is steady, and keeps only the page. */
export function createDocumentCapture(gate: CameraGate, canRead: boolean) {
  const {
    get,
    patch: set,
    subscribe,
  } = createStore<DocumentCaptureState>({
    phase: 'camera',
    verdict: null,
    steadyCount: 0,
    isManualAllowed: !canRead,
    shot: null,
    view: null,
  });
  const timers = createTimers();
  let camera: PhotoCamera | null = null;
  let isOver = false;

  const analysisLoop = createAnalysisLoop({
    gate,
    quality: 80,
    restMs: 120,
    failedRestMs: 400,
    analyse: (path) => analyseDocument(path, frameBox(get().view as View)),
    onReading(analysis) {
      const verdict = passportVerdict(analysis);
      const steadyCount = verdict.hint === 'ok' ? get().steadyCount + 1 : 0;
      set({ verdict, steadyCount });
      if (steadyCount > PASSPORT_STEADY_READINGS) take();
    },
  });

  function read() {
    const { phase, view } = get();
    if (canRead && camera && view && phase === 'camera') analysisLoop.start(camera);
    else analysisLoop.stop();
  }

  function enter(phase: DocumentCapturePhase, changes: Partial<DocumentCaptureState> = {}) {
    set({ phase, ...changes });
    timers.clear();
    if (isOver) return;
    if (phase === 'camera' && !get().isManualAllowed) {
      timers.after(MANUAL_SHUTTER_MS, () => set({ isManualAllowed: true }));
    }
    read();
  }

  function setCamera(next: PhotoCamera | null) {
    camera = next;
    gate.set('ready', next !== null);
  }

  /** The photo at this path, cut to the frame with a margin. The whole photo does not stay on the phone. */
  async function cropped(photo: Photo, view: View) {
    const uri = fileUri(photo.path);
    // The app stands upright, and so does the photo, whichever way the sensor lies.
    const [width, height] = [Math.min(photo.width, photo.height), Math.max(photo.width, photo.height)];
    const box = viewBoxToPhoto(cropAround(frameBox(view)), view.area.width, view.area.height, width, height);
    try {
      return await compressPhotoCropped(uri, box);
    } finally {
      deleteFile(uri);
    }
  }

  async function takePhoto(by: PhotoCamera) {
    let isLate = false;
    const taken = gate.run('takePhoto', async () => {
      const photo = await by.takePhoto();
      if (isLate) deleteFile(fileUri(photo.path));
      return photo;
    });
    const photo = await within(PHOTO_LIMIT_MS, taken);
    isLate = true;
    if (!photo) throw new Error('no photo');
    return photo;
  }

  async function take() {
    const { phase, verdict, view } = get();
    if (phase !== 'camera' || !camera || !view) return;
    enter('saving');
    try {
      const photo = await takePhoto(camera);
      await gate.leave();
      const { uri, width, height } = await cropped(photo, view);
      if (isOver) return deleteFile(uri);
      setCamera(null);
      enter('review', { shot: { uri, width: width || PAGE.width, height: height || PAGE.height, verdict } });
    } catch {
      gate.reopen();
      enter('camera', { steadyCount: 0 });
    }
  }

  function dropShot() {
    const { shot } = get();
    if (shot) deleteFile(shot.uri);
  }

  return {
    get,
    subscribe,
    open: () => enter('camera'),
    /** The camera's picture is there, for the first time or again. */
    cameraReady(next: PhotoCamera) {
      setCamera(next);
      read();
    },
    place(view: View) {
      set({ view });
      read();
    },
    take,
    retake() {
      dropShot();
      setCamera(null);
      gate.reopen();
      enter('camera', { shot: null, steadyCount: 0, verdict: null });
    },
    /** Hands the photo to the caller, who deletes it. */
    accept(): CapturedFile | null {
      const { shot } = get();
      if (!shot || isOver) return null;
      close();
      return { uri: shot.uri, type: 'image/jpeg', fileName: `id-document-${Date.now()}.jpg` };
    },
    /** The screen is gone: a photo that was not handed over is deleted. */
    leave() {
      if (!isOver) dropShot();
      close();
    },
  };

  function close() {
    isOver = true;
    analysisLoop.stop();
    timers.clear();
  }
}

export type DocumentCapture = ReturnType<typeof createDocumentCapture>;
