import type { CropBox, DocumentAnalysis, FaceBox } from '#/platform/native/idCheck';

/** Where the machine-readable zone lies when the whole photo page is in the frame, in fractions of the frame. */
export const MRZ_MIN_WIDTH = 0.72;
export const MRZ_EDGE = 0.015;
export const MRZ_MIN_TOP = 0.55;
export const SHARP_MIN = 40;
export const GLARE_MAX = 0.02;
/** After so many good readings in a row the picture counts as steady; one more takes the photo. */
export const PASSPORT_STEADY_READINGS = 2;
/** How much wider than the frame the photo is cropped, as a share of the frame, on each side. */
export const CROP_MARGIN = 0.04;

export const TURNS = ['left', 'right', 'up', 'down'] as const;
const TURNS_IN_A_RUN = 3;
export const LEFT_YAW_SIGN = -1;
/** Degrees that make a whole turn. */
export const YAW_TURN = 25;
export const PITCH_TURN = 15;
export const TURN_TIMEOUT_MS = 10_000;
/** Degrees by which a face may be turned and still look straight ahead. */
const FACE_MAX_ANGLE = 15;

export type Turn = (typeof TURNS)[number];

/** The head turns of one video, in the order in which they are asked for. */
export type TurnChallenge = Turn[];

export interface PassportVerdict {
  corners: boolean;
  sharp: boolean;
  noGlare: boolean;
  /** What to mend first. */
  hint: 'corners' | 'closer' | 'glare' | 'blur' | 'ok';
}

export interface Size {
  width: number;
  height: number;
}

export function passportVerdict(analysis?: DocumentAnalysis): PassportVerdict {
  const noGlare = analysis !== undefined && analysis.glare <= GLARE_MAX;
  if (!analysis?.mrz || analysis.mrzLines < 1) return { corners: false, sharp: false, noGlare, hint: 'closer' };

  const { left, top, right, bottom } = analysis.mrz;
  const isPlaced = left >= MRZ_EDGE && right <= 1 - MRZ_EDGE && bottom <= 1 - MRZ_EDGE && top >= MRZ_MIN_TOP;
  const isWide = right - left >= MRZ_MIN_WIDTH;
  const sharp = analysis.mrzLines >= 2 && analysis.sharpness >= SHARP_MIN;
  const hint = !isPlaced ? 'corners' : !isWide ? 'closer' : !noGlare ? 'glare' : !sharp ? 'blur' : 'ok';
  return { corners: isPlaced && isWide, sharp, noGlare, hint };
}

const clamp = (fraction: number) => Math.min(1, Math.max(0, fraction));

export function cropAround({ left, top, right, bottom }: CropBox): CropBox {
  const across = (right - left) * CROP_MARGIN;
  const down = (bottom - top) * CROP_MARGIN;
  return {
    left: clamp(left - across),
    top: clamp(top - down),
    right: clamp(right + across),
    bottom: clamp(bottom + down),
  };
}

/** Finds a box of a view again in the photo that covers the view, centred, with what is too much cut off. */
export function viewBoxToPhoto(
  { left, top, right, bottom }: CropBox,
  viewWidth: number,
  viewHeight: number,
  photoWidth: number,
  photoHeight: number,
): CropBox {
  const scale = Math.max(viewWidth / photoWidth, viewHeight / photoHeight);
  const [width, height] = [photoWidth * scale, photoHeight * scale];
  const across = (x: number) => clamp((x * viewWidth + (width - viewWidth) / 2) / width);
  const down = (y: number) => clamp((y * viewHeight + (height - viewHeight) / 2) / height);
  return { left: across(left), top: down(top), right: across(right), bottom: down(bottom) };
}

/** One face alone, near the middle, close enough, looking straight ahead. */
export function faceInPlace(faces: readonly FaceBox[]): boolean {
  const [face, ...others] = faces;
  if (!face || others.length > 0) return false;
  const x = (face.left + face.right) / 2;
  const y = (face.top + face.bottom) / 2;
  return (
    x >= 0.28 &&
    x <= 0.72 &&
    y >= 0.25 &&
    y <= 0.72 &&
    face.right - face.left >= 0.35 &&
    Math.abs(face.yaw) <= FACE_MAX_ANGLE &&
    Math.abs(face.pitch) <= FACE_MAX_ANGLE
  );
}

const areaOf = ({ left, top, right, bottom }: CropBox) => (right - left) * (bottom - top);

/** The largest face; of equal ones the first. */
export const mainFace = (faces: readonly FaceBox[]): FaceBox | undefined =>
  faces.reduce<FaceBox | undefined>((main, face) => (main && areaOf(main) >= areaOf(face) ? main : face), undefined);

/** Three different turns in a random order. */
export function pickTurns(random: () => number = Math.random): TurnChallenge {
  const turns: Turn[] = [...TURNS];
  for (let i = turns.length - 1; i > 0; i--) {
    const j = Math.floor(random() * (i + 1));
    [turns[i], turns[j]] = [turns[j] as Turn, turns[i] as Turn];
  }
  return turns.slice(0, TURNS_IN_A_RUN);
}

/** How much of the turn the head has made, from 0 to 1. */
export function turnProgress(turn: Turn, faces: readonly FaceBox[]): number {
  const face = mainFace(faces);
  if (!face) return 0;
  const toTheLeft = (LEFT_YAW_SIGN * face.yaw) / YAW_TURN;
  const upwards = face.pitch / PITCH_TURN;
  return clamp({ left: toTheLeft, right: -toTheLeft, up: upwards, down: -upwards }[turn]);
}
