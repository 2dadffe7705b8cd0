/*
 * Drives the passport capture through a real camera gate, with a fake camera, mocked native calls
 * and fake timers. A test queues readings, hands over the camera, lets time pass and then looks at
 * the state and at the list of deleted files. That list matters as much as the phase, since every
 * snapshot and photo must be deleted or handed over. The mocks are shared by all tests, so their
 * calls and queued answers are reset before each one.
 */
import { wait } from '#/base/wait';
import { deleteFile } from '#/platform/files';
import { analyseDocument, type DocumentAnalysis } from '#/platform/native/idCheck';
import { compressPhotoCropped } from '#/platform/native/mediaPicker';
import { createCameraGate } from './cameraGate';
import { createDocumentCapture, MANUAL_SHUTTER_MS } from './documentCapture';

// Jest lifts these calls above the imports, so the capture code gets the mocks when it loads.
jest.mock('#/platform/native/idCheck', () => ({ analyseDocument: jest.fn() }));
jest.mock('#/platform/native/mediaPicker', () => ({ compressPhotoCropped: jest.fn() }));
jest.mock('#/platform/files', () => ({ deleteFile: jest.fn(), fileUri: (path: string) => `file://${path}` }));

const ok: DocumentAnalysis = {
  sharpness: 90,
  glare: 0,
  mrzLines: 2,
  mrz: { left: 0.05, top: 0.7, right: 0.95, bottom: 0.95 },
};
/**
 * Sharpness 5 is below 40, so the hint is 'blur' and the count of steady readings goes back to 0.
 */
const blurred = { ...ok, sharpness: 5 };

/**
 * Stands for a camera call that hangs; the gate goes on counting it as in flight.
 */
const never = () => new Promise<never>(() => {});
const deleted = () => jest.mocked(deleteFile).mock.calls.map(([uri]) => uri);
/** Long enough for one reading and its rest, too short for two. */
const reading = () => jest.advanceTimersByTimeAsync(120);

beforeEach(() => {
  jest.useFakeTimers();
  jest.mocked(deleteFile).mockReset();
  // Once a test's queued readings are used up, the rest are blurred, so no photo is taken by
  // accident.
  jest.mocked(analyseDocument).mockReset().mockResolvedValue(blurred);
  jest.mocked(compressPhotoCropped).mockReset().mockResolvedValue({ uri: 'file:///page', width: 1600, height: 1125 });
});
afterEach(() => jest.useRealTimers());

/**
 * The gate starts unfocused and not ready. Focus is set here, and readiness comes with begin(), so
 * a test can prepare its readings and break the camera before anything runs.
 */
function setUp({ canRead = true } = {}) {
  const gate = createCameraGate(() => {});
  gate.set('focused', true);
  let snapshots = 0;
  const camera = {
    takeSnapshot: jest.fn(async (_quality: number) => `/snapshot${++snapshots}`),
    takePhoto: jest.fn(async () => ({ path: '/photo', width: 2592, height: 1944 })),
  };
  const capture = createDocumentCapture(gate, canRead);
  capture.open();
  capture.place({ area: { width: 390, height: 500 }, frame: { width: 330, height: 232 } });
  return { gate, camera, capture, begin: () => capture.cameraReady(camera) };
}

const reads = (...analyses: (DocumentAnalysis | 'fails')[]) => {
  for (const analysis of analyses) {
    if (analysis === 'fails') jest.mocked(analyseDocument).mockRejectedValueOnce(new Error('unreadable'));
    else jest.mocked(analyseDocument).mockResolvedValueOnce(analysis);
  }
};

test('the third good reading in a row takes the photo, cut to the frame, and nothing else stays on the phone', async () => {
  const { begin, capture, camera } = setUp();
  reads(ok, ok, blurred, ok, ok, ok);
  begin();
  await reading();
  // Two good readings are only steady; the photo needs a count above PASSPORT_STEADY_READINGS,
  // which is 2.
  expect(capture.get()).toMatchObject({ steadyCount: 2, verdict: { hint: 'ok' } });
  await reading();
  expect(capture.get()).toMatchObject({ steadyCount: 0, verdict: { hint: 'blur' } });
  await reading();
  await reading();
  expect(camera.takePhoto).not.toHaveBeenCalled();
  await reading();
  expect(camera.takePhoto).toHaveBeenCalledTimes(1);
  expect(capture.get()).toMatchObject({ phase: 'review', shot: { uri: 'file:///page', verdict: { corners: true } } });

  // The frame takes 330 of 390, so its left edge is at 0.076923; the margin of 4% of its width
  // moves that to 0.043077. The photo is reported as 2592 by 1944 and has to be turned upright
  // before the box is worked out.
  const [uri, box] = jest.mocked(compressPhotoCropped).mock.calls[0] ?? [];
  expect(uri).toBe('file:///photo');
  expect(box?.left).toBeCloseTo(0.043077, 5);
  expect(box?.top).toBeCloseTo(0.259077, 5);
  expect(deleted()).toEqual([1, 2, 3, 4, 5, 6].map((n) => `file:///snapshot${n}`).concat('file:///photo'));
});

test('neither a failed picture, a failed reading nor a camera that never answers ends the reading', async () => {
  const { begin, capture, camera } = setUp();
  camera.takeSnapshot.mockRejectedValueOnce(new Error('busy')).mockImplementationOnce(never);
  reads('fails', ok, ok, ok);
  begin();
  await jest.advanceTimersByTimeAsync(520 + 5520 + 520 + 240);
  // The photo has been taken, but leave() still counts the hung snapshot and waits up to
  // LEAVE_WAIT_MS for it.
  expect(capture.get().phase).toBe('saving');
  // The camera's view goes only after a last wait for the call that hangs.
  await jest.advanceTimersByTimeAsync(2000);
  expect(capture.get().phase).toBe('review');
});

test('while the screen is covered the reading rests, and the count goes on afterwards', async () => {
  const { begin, gate, capture, camera } = setUp();
  reads(ok);
  begin();
  await jest.advanceTimersByTimeAsync(0);
  gate.set('foreground', false);
  await jest.advanceTimersByTimeAsync(10_000);
  expect(camera.takeSnapshot).toHaveBeenCalledTimes(1);
  // Queued only now: a reading made while covered would have got the blurred default and set the
  // count back to 0. With the first good one kept, these two make three.
  reads(ok, ok);
  gate.set('foreground', true);
  await jest.advanceTimersByTimeAsync(800);
  expect(capture.get().phase).toBe('review');
});

// The last column is the time in milliseconds until the failure is noticed, and inside the test
// wait is that number, not the imported function. A failed crop comes after gate.leave(), so
// without reopen() the gate would stay shut.
test.each<[string, (set: ReturnType<typeof setUp>) => void, number]>([
  ['the photo fails', ({ camera }) => camera.takePhoto.mockRejectedValue(new Error('no photo')), 0],
  ['the photo never comes', ({ camera }) => camera.takePhoto.mockImplementation(never), 10_000],
  ['it cannot be cropped', () => jest.mocked(compressPhotoCropped).mockRejectedValue(new Error('no module')), 0],
])('back to the camera when %s', async (_, breakIt, wait) => {
  const set = setUp({ canRead: false });
  breakIt(set);
  set.begin();
  set.capture.take();
  expect(set.capture.get().phase).toBe('saving');
  await jest.advanceTimersByTimeAsync(wait);
  expect(set.capture.get()).toMatchObject({ phase: 'camera', steadyCount: 0, shot: null });
  expect(set.gate.isOpen()).toBe(true);
});

test('a photo that comes after it was given up is deleted', async () => {
  const { begin, capture, camera } = setUp({ canRead: false });
  // The limit is 10 seconds, so this photo arrives 2 seconds after the capture went back to the
  // camera. No one else holds its path by then, and the call itself has to delete it.
  camera.takePhoto.mockImplementation(async () => {
    await wait(12_000);
    return { path: '/late', width: 4, height: 3 };
  });
  begin();
  capture.take();
  await jest.advanceTimersByTimeAsync(12_000);
  expect(capture.get().phase).toBe('camera');
  expect(deleted()).toEqual(['file:///late']);
});

test('the shutter is there at once where the phone cannot read, else after a while, and then for good', async () => {
  expect(setUp({ canRead: false }).capture.get().isManualAllowed).toBe(true);
  const { begin, capture } = setUp();
  begin();
  await jest.advanceTimersByTimeAsync(MANUAL_SHUTTER_MS - 1);
  expect(capture.get().isManualAllowed).toBe(false);
  await jest.advanceTimersByTimeAsync(1);
  await capture.take();
  capture.retake();
  expect(capture.get()).toMatchObject({ phase: 'camera', isManualAllowed: true, verdict: null });
});

test('a photo belongs to whoever takes it over; retaken or left behind, it is deleted', async () => {
  const { begin, capture } = setUp({ canRead: false });
  begin();
  await capture.take();
  capture.retake();
  expect(deleted()).toEqual(['file:///photo', 'file:///page']);

  // retake() lets go of the camera, and take() does nothing without one, so it must be handed over
  // again.
  begin();
  await capture.take();
  jest.mocked(deleteFile).mockReset();
  expect(capture.accept()).toEqual({
    uri: 'file:///page',
    type: 'image/jpeg',
    fileName: `id-document-${Date.now()}.jpg`,
  });
  // The first accept() closed the capture. That is also why leave() deletes nothing afterwards:
  // the page now belongs to the caller.
  expect(capture.accept()).toBeNull();
  capture.leave();
  expect(deleted()).toEqual([]);

  const other = setUp({ canRead: false });
  other.begin();
  await other.capture.take();
  other.capture.leave();
  expect(deleted()).toEqual(['file:///photo', 'file:///page']);
});

test('a photo that is still being cut when the screen goes is deleted', async () => {
  const { begin, capture } = setUp({ canRead: false });
  begin();
  const taken = capture.take();
  // There is no shot yet for leave() to delete. take() goes on, finds the capture over once the
  // page is cut, and deletes the page itself.
  capture.leave();
  await taken;
  expect(deleted()).toEqual(['file:///photo', 'file:///page']);
});
