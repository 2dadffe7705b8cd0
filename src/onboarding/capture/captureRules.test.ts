/*
 * Checks the pure capture rules against hand-worked numbers: how a passport reading becomes a
 * verdict, how the frame becomes a crop of the photo, and how faces become a position or a turn.
 * Nothing is mocked and no state is carried from test to test. The tables start from samples that
 * lie on the limits and change a few values, so a moved limit shows up in a named row.
 */
import type { CropBox, DocumentAnalysis, FaceBox } from '#/platform/native/idCheck';
import {
  cropAround,
  faceInPlace,
  mainFace,
  passportVerdict,
  pickTurns,
  type Turn,
  turnProgress,
  viewBoxToPhoto,
} from './captureRules';

const box = (left: number, top: number, right: number, bottom: number): CropBox => ({ left, top, right, bottom });
/**
 * Sits exactly on the limits: sharpness 40, glare 0.02, edges at 0.015 and 0.985, top at 0.55.
 * Were one of these comparisons strict, the hint would no longer be 'ok'.
 */
const good: DocumentAnalysis = { sharpness: 40, glare: 0.02, mrzLines: 2, mrz: box(0.015, 0.55, 0.985, 0.985) };

// The flags are corners, sharp and noGlare. The hint names the first failure in the order place,
// width, glare, sharpness; a zone with left at 0.01 loses corners but keeps the other two.
test.each<[string, DocumentAnalysis | undefined, string, boolean[]]>([
  ['no reading', undefined, 'closer', [false, false, false]],
  ['a page too far away to read', { ...good, mrzLines: 0, glare: 0.01 }, 'closer', [false, false, true]],
  ['a reading without a zone, with glare', { ...good, mrz: undefined, glare: 0.5 }, 'closer', [false, false, false]],
  ['a page that just fits', good, 'ok', [true, true, true]],
  ['a zone that is just wide enough', { ...good, mrz: box(0.265, 0.55, 0.985, 0.985) }, 'ok', [true, true, true]],
  ['a page cut off at the side', { ...good, mrz: box(0.01, 0.6, 0.9, 0.9) }, 'corners', [false, true, true]],
  ['a page cut off below', { ...good, mrz: box(0.1, 0.6, 0.9, 0.99) }, 'corners', [false, true, true]],
  ['misplaced and narrow', { ...good, mrz: box(0.3, 0.2, 0.5, 0.3) }, 'corners', [false, true, true]],
  ['well placed, too narrow', { ...good, mrz: box(0.15, 0.6, 0.85, 0.9) }, 'closer', [false, true, true]],
  ['glare before blur', { ...good, glare: 0.03, sharpness: 10 }, 'glare', [true, false, false]],
  ['one line of two', { ...good, mrzLines: 1, sharpness: 90 }, 'blur', [true, false, true]],
])('%s', (_, analysis, hint, [corners, sharp, noGlare]) => {
  expect(passportVerdict(analysis)).toEqual({ hint, corners, sharp, noGlare });
});

const expectBox = (actual: CropBox, expected: CropBox) => {
  for (const edge of ['left', 'top', 'right', 'bottom'] as const) expect(actual[edge]).toBeCloseTo(expected[edge], 5);
};

test('the crop leaves a margin around the frame, within the picture', () => {
  expectBox(cropAround(box(0.1, 0.2, 0.6, 0.7)), box(0.08, 0.18, 0.62, 0.72));
  expectBox(cropAround(box(0, 0, 1, 1)), box(0, 0, 1, 1));
});

test('a box of the preview is found again in the photo', () => {
  const frame = box(0.043077, 0.24944, 0.956923, 0.75056);
  // The photo covers the 390 by 500 view at 390 by 520, so 10 are hidden above and below: top is
  // (0.24944 * 500 + 10) / 520 = 0.259077.
  expectBox(viewBoxToPhoto(frame, 390, 500, 1944, 2592), box(0.043077, 0.259077, 0.956923, 0.740923));
  expectBox(viewBoxToPhoto(frame, 300, 400, 1944, 2592), frame);
  // A view taller than the photo shows its middle.
  expectBox(viewBoxToPhoto(box(0, 0, 1, 1), 300, 800, 300, 400), box(0.25, 0, 0.75, 1));
});

/**
 * 0.35 wide, the least that faceInPlace accepts, and centred at 0.5 both ways.
 */
const face = (changes: Partial<FaceBox> = {}): FaceBox => ({
  ...{ left: 0.325, top: 0.3, right: 0.675, bottom: 0.7, yaw: 0, pitch: 0 },
  ...changes,
});

test.each<[string, FaceBox[], boolean]>([
  ['nobody', [], false],
  ['one face, as small and as turned as may be', [face({ yaw: -15, pitch: 15 })], true],
  ['two faces', [face(), face()], false],
  ['turned away', [face({ yaw: 15.5 })], false],
  ['nodding', [face({ pitch: -15.5 })], false],
  ['too far away', [face({ left: 0.4, right: 0.6 })], false],
  ['at the edge', [face({ left: 0.55, right: 0.95 })], false],
  ['too low', [face({ top: 0.6, bottom: 0.95 })], false],
])('face in place: %s', (_, faces, isInPlace) => expect(faceInPlace(faces)).toBe(isInPlace));

test('the largest face counts, and of two equally large ones the first', () => {
  const [first, second, near] = [face(), face(), face({ left: 0.1, right: 0.9 })];
  expect(mainFace([first, second])).toBe(first);
  expect(mainFace([first, near])).toBe(near);
  expect(mainFace([])).toBeUndefined();
});

test('three different turns, each order as likely as any other', () => {
  // With 0, each step swaps with the first place, which ends in right, up, down, left; the last is
  // cut off. With 0.999, j equals i and nothing moves.
  expect(pickTurns(() => 0)).toEqual(['right', 'up', 'down']);
  expect(pickTurns(() => 0.999)).toEqual(['left', 'right', 'up']);
});

// Turning left is negative yaw: -12.5 of 25 degrees gives 0.5. For a right turn, yaw -10 gives
// -0.4, clamped to 0.
test.each<[Turn, Partial<FaceBox>, number]>([
  ['left', { yaw: -12.5 }, 0.5],
  ['right', { yaw: -10 }, 0],
  ['right', { yaw: 25 }, 1],
  ['up', { pitch: 30 }, 1],
  ['down', { pitch: -7.5 }, 0.5],
])('a turn %s with the head at %j has come to %d', (turn, angle, progress) => {
  expect(turnProgress(turn, [face(angle)])).toBeCloseTo(progress);
  expect(turnProgress(turn, [])).toBe(0);
});
