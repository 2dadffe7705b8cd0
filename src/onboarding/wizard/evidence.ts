import { type CapturedFile, type LivenessRecording, uploadIdDocument, uploadLiveness } from '#/api/auth';
import { ApiError } from '#/api/http';
import { answerOf, settle } from '#/api/outcome';
import type { RouteArguments } from '#/navigation';
import { deleteFile } from '#/platform/files';
import { errorMessage } from '../errors';
import type { Message } from '../rules';
import { STEP_COUNT } from './rules';
import { signupApi } from './signupApi';
import type { SignupState, SignupStateStore } from './state';

/** How much of the bar the video fills when both files have to go. */
const FACE_SHARE = 0.65;

/** Opens a camera screen. It leaves by itself before it calls `onCaptured`; left without a picture, it calls nothing. */
export type OpenCapture = <Name extends 'DocumentCapture' | 'LivenessCapture'>(
  route: Name,
  ...params: RouteArguments<Name>
) => void;

/** The passport that an earlier visit has sent, unless a reviewer wants another. */
const passportOnRecord = ({ progress, failedSteps }: Pick<SignupState, 'progress' | 'failedSteps'>) =>
  failedSteps.includes('id_document') ? null : progress.evidence_ref;

const hasPassport = (state: SignupState) => state.passportPhoto !== null || Boolean(passportOnRecord(state));

/** Whole percents of the bar when no file is on its way. */
export const sentPercent = ({ upload, livenessRef, documentRef, passportPhoto }: SignupState): number =>
  upload?.pct ?? (livenessRef && (documentRef || !passportPhoto) ? 100 : 0);

/** The passport photo and the face video, from the camera to the server. */
export function createEvidence(
  { get, set, run }: SignupStateStore,
  openCapture: OpenCapture,
  loadTerms: () => Promise<void>,
) {
  let lastAutoSubmitted: LivenessRecording | null = null;

  /** Deletes the passport photo and the face video from the phone. */
  function discard(...files: (CapturedFile | null)[]) {
    for (const file of files) if (file) deleteFile(file.uri);
  }

  function goToFace() {
    set({ step: hasPassport(get()) ? 'face' : 'passport' });
    sendNewRecording();
  }

  /** Each recording goes out once by itself; every further try is the user's. */
  function sendNewRecording() {
    const { step, busy, faceRecording } = get();
    if (step !== 'face' || busy || !faceRecording || faceRecording === lastAutoSubmitted || !hasPassport(get())) return;
    lastAutoSubmitted = faceRecording;
    submitEvidence();
  }

  function takeFace() {
    openCapture('LivenessCapture', {
      step: 6,
      total: STEP_COUNT,
      onCaptured(recording) {
        discard(get().faceRecording);
        set({ faceRecording: recording, livenessRef: null });
        goToFace();
      },
    });
  }

  function takePassport() {
    const hadRecording = get().faceRecording !== null;
    openCapture('DocumentCapture', {
      step: 5,
      total: STEP_COUNT,
      onCaptured(photo) {
        discard(get().passportPhoto);
        set({ passportPhoto: photo, documentRef: null });
        goToFace();
        if (!hadRecording) takeFace();
      },
    });
  }

  async function sendFace(recording: LivenessRecording, share: number) {
    const show = (part: number) => set({ upload: { what: 'face', pct: Math.round(100 * part * share) } });
    show(0);
    const { evidenceRef } = await uploadLiveness(recording, show);
    set({ livenessRef: evidenceRef });
    return evidenceRef;
  }

  async function sendPassport(photo: CapturedFile, faceShare: number) {
    const show = (part: number) =>
      set({ upload: { what: 'passport', pct: Math.round(100 * (faceShare + part * (1 - faceShare))) } });
    show(0);
    const { evidenceRef } = await uploadIdDocument(photo, show);
    set({ documentRef: evidenceRef });
    return evidenceRef;
  }

  function explain(error: unknown): Message {
    set({ upload: null });
    const isCutOff = error instanceof ApiError && error.status === 0;
    return isCutOff ? { key: 'signupV2.send_failed' } : { text: errorMessage(error) };
  }

  /** Sends what has not arrived yet, the video first, and hands both to the reviewers. */
  async function submitEvidence() {
    const { signupToken, passportPhoto: photo, faceRecording: recording, ...state } = get();
    if (!signupToken || !recording || !hasPassport(get())) return;
    await run(async () => {
      const knownPassport = state.documentRef ?? (photo ? null : passportOnRecord(state));
      const faceShare = state.livenessRef ? 0 : knownPassport ? 1 : FACE_SHARE;
      const livenessRef = state.livenessRef ?? (await sendFace(recording, faceShare));
      const evidenceRef = knownPassport ?? (await sendPassport(photo as CapturedFile, faceShare));
      set({ upload: null });
      const answer = await answerOf(
        settle(signupApi.evidence(signupToken, { method: 'photo_id', evidenceRef, livenessRef })),
      );
      discard(photo, recording);
      set({ progress: answer?.progress ?? get().progress });
      await loadTerms();
      set({ step: 'rules', passportPhoto: null, faceRecording: null });
    }, explain);
  }

  return {
    takePassport,
    takeFace,
    goToFace,
    submitEvidence,
    discardFiles() {
      discard(get().passportPhoto, get().faceRecording);
      set({ passportPhoto: null, faceRecording: null });
    },
  };
}
