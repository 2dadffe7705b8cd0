/*
 * Runs the face video capture against a real camera gate, a fake camera and fake timers. The tests
 * set what the phone sees, move the clock and check the phase, the turn and its progress. The fake
 * recordings report their end through the notices they were given, which lets a test make them
 * fail, end early, begin late or stay silent. Throughout, a finished video must either be handed
 * back once or be deleted.
 */
import { wait } from '#/base/wait';
import type { RecordingNotices } from '#/platform/camera.types';
import { vibrate } from '#/platform/feedback';
import { deleteFile } from '#/platform/files';
import { analyseFace, type FaceBox } from '#/platform/native/idCheck';
import { createCameraGate } from './cameraGate';
import { createLivenessCapture, RUN_TIMEOUT_MS } from './livenessCapture';

jest.mock('#/platform/native/idCheck', () => ({ analyseFace: jest.fn() }));
jest.mock('#/platform/feedback', () => ({ vibrate: jest.fn() }));
jest.mock('#/platform/files', () => ({ deleteFile: jest.fn(), fileUri: (path: string) => `file://${path}` }));

/**
 * Centred, 0.5 wide and not turned, so it meets the rules of faceInPlace.
 */
const ahead: FaceBox = { left: 0.25, top: 0.2, right: 0.75, bottom: 0.8, yaw: 0, pitch: 0 };
/**
 * Stays in force for all later readings until the next call; with no arguments nobody is seen.
 */
const see = (...faces: FaceBox[]) => jest.mocked(analyseFace).mockResolvedValue(faces);
const pass = (ms: number) => jest.advanceTimersByTimeAsync(ms);
/**
 * Snapshots go through the same deleteFile, so only paths with "video" in them are kept.
 */
const deletedVideos = () =>
  jest
    .mocked(deleteFile)
    .mock.calls.map(([uri]) => uri)
    .filter((uri) => uri.includes('video'));

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  // clearAllMocks forgets calls but keeps answers, so the face a former test left behind has to be
  // taken away here.
  see();
});
afterEach(() => jest.useRealTimers());

/** Its recordings are `/video1`, `/video2` and so on; each ends as soon as it is told to, unless a test says otherwise. */
function setUp({ canRead = true } = {}) {
  const gate = createCameraGate(() => {});
  gate.set('focused', true);
  const recordings: (RecordingNotices & { finish(): void; stop: jest.Mock })[] = [];
  const camera = {
    takeSnapshot: async () => '/snapshot',
    startRecording: jest.fn(async (notices: RecordingNotices) => {
      // Counted before the push, so the first recording is /video1. The number tells the tests
      // which recording was deleted or handed back.
      const path = `/video${recordings.length + 1}`;
      const finish = () => notices.onFinished(path);
      // The file comes through onFinished, not as the result of stop(). A test can silence stop
      // and still call finish() later.
      const recording = { ...notices, finish, stop: jest.fn(async () => finish()) };
      recordings.push(recording);
      return recording;
    }),
  };
  const handBack = jest.fn();
  // The fixed order replaces a random one, so the tests know which movement completes which turn.
  const capture = createLivenessCapture(gate, canRead, handBack, ['left', 'up', 'right']);
  capture.cameraReady(camera);
  return { gate, camera, recordings, handBack, capture };
}

/** Up to the moment when all turns are made, where the phone cannot follow the head: three times 2.6 s and a pause. */
const THREE_TURNS = 3 * (2600 + 700);

test('Start waits for a face that stays in place, and one doubtful reading changes nothing', async () => {
  const { capture, camera } = setUp();
  see(ahead);
  // The first reading alone does not count as found, and start() is refused until a second one, 80
  // ms later, agrees. Losing the face takes two readings as well.
  await pass(0);
  expect(capture.get().isFaceFound).toBe(false);
  capture.start();
  expect(camera.startRecording).not.toHaveBeenCalled();
  await pass(80);
  expect(capture.get().isFaceFound).toBe(true);
  see();
  await pass(80);
  expect(capture.get().isFaceFound).toBe(true);
  await pass(80);
  expect(capture.get().isFaceFound).toBe(false);
});

test('follows the head through the three turns, buzzes after each, and hands the video back', async () => {
  const { capture, handBack, recordings } = setUp();
  see(ahead);
  await pass(200);
  capture.start();
  see({ ...ahead, yaw: -12.5 });
  await pass(200);
  expect(capture.get()).toMatchObject({ phase: 'turns', turn: 0, progress: 0.5, isTurnDone: false });
  // Yaw 3 is slightly to the right, which gives -0.12 for a left turn and is clamped to 0:
  // progress follows the head back and does not keep its best value.
  see({ ...ahead, yaw: 3 });
  await pass(200);
  expect(capture.get().progress).toBe(0);

  // Each movement goes just past a whole turn, such as 26 of 25 degrees, and progress stops at 1.
  // The 800 ms of one round also cover the pause before the next turn.
  for (const [turn, face] of [{ yaw: -26 }, { pitch: 16 }, { yaw: 30 }].entries()) {
    see({ ...ahead, ...face });
    await pass(200);
    expect(capture.get()).toMatchObject({ turn, progress: 1, isTurnDone: true });
    expect(vibrate).toHaveBeenCalledTimes(turn + 1);
    await pass(600);
  }
  expect(capture.get().phase).toBe('saving');
  // The recording runs on for a moment after the last turn, so 'saving' begins before stop is
  // called.
  expect(recordings[0]?.stop).not.toHaveBeenCalled();
  await pass(400);
  expect(handBack.mock.calls).toEqual([
    [
      {
        uri: 'file:///video1',
        type: 'video/mp4',
        fileName: expect.stringMatching(/^liveness-\d+\.mp4$/),
        challenge: ['left', 'up', 'right'],
      },
    ],
  ]);
  expect(deletedVideos()).toEqual([]);
});

test('where the phone cannot follow the head, each turn takes its time', async () => {
  // Without readings a face counts as found from the start, and progress comes from the clock.
  const { capture, handBack } = setUp({ canRead: false });
  expect(capture.get().isFaceFound).toBe(true);
  capture.start();
  await pass(1200);
  expect(capture.get().progress).toBeCloseTo(0.48);
  await pass(THREE_TURNS - 1200);
  expect(capture.get().phase).toBe('saving');
  await pass(400);
  expect(handBack).toHaveBeenCalledTimes(1);
});

test('a turn that is not made starts over, again and again, until the whole run is given up', async () => {
  const { capture, recordings } = setUp();
  see(ahead);
  await pass(200);
  capture.start();
  await pass(10_000);
  expect(capture.get()).toMatchObject({ phase: 'turns', turn: 0, isRetrying: true });
  await pass(2200);
  expect(capture.get().isRetrying).toBe(false);
  // 12,200 ms of the run are already used: 10,000 until the turn timed out and 2,200 for the retry
  // notice. This brings it exactly to the limit, and the next 200 ms end it.
  await pass(RUN_TIMEOUT_MS - 12_200);
  expect(capture.get().phase).toBe('turns');
  await pass(200);
  expect(capture.get()).toMatchObject({ phase: 'align', isFaceFound: true, isRetrying: false });
  expect(recordings[0]?.stop).toHaveBeenCalledTimes(1);
  expect(deletedVideos()).toEqual(['file:///video1']);
});

type Set = ReturnType<typeof setUp>;

// before changes the camera ahead of start(), during acts on the recording once it runs, and after
// is how long the way back to 'align' may take. A video is expected among the deleted only where
// the recording delivered a file.
test.each<[string, { before?(set: Set): void; during?(set: Set): void; after: number; deleted: string[] }]>([
  [
    'does not begin',
    { before: ({ camera }) => camera.startRecording.mockRejectedValueOnce(new Error('busy')), after: 0, deleted: [] },
  ],
  [
    'never answers whether it begins',
    {
      before: ({ camera }) => camera.startRecording.mockReturnValueOnce(new Promise(() => {})),
      after: 5000,
      deleted: [],
    },
  ],
  ['fails', { during: ({ recordings }) => recordings[0]?.onFailed(), after: 0, deleted: [] }],
  ['ends early', { during: ({ recordings }) => recordings[0]?.finish(), after: 0, deleted: ['file:///video1'] }],
  [
    'never gives its file',
    {
      during: ({ recordings }) => recordings[0]?.stop.mockImplementation(async () => {}),
      after: THREE_TURNS + 10_000,
      deleted: [],
    },
  ],
])(
  'a recording that %s leads back to the face, and the next one counts',
  async (_, { before, during, ...expected }) => {
    const set = setUp({ canRead: false });
    before?.(set);
    set.capture.start();
    // The recording must be there before during runs; the optional calls in the table would
    // otherwise silently do nothing.
    await pass(0);
    during?.(set);
    await pass(expected.after);
    expect(set.capture.get()).toMatchObject({ phase: 'align', isFaceFound: true });
    expect(deletedVideos()).toEqual(expected.deleted);

    // The faults hit only the first recording, so this second run must succeed and hand back
    // exactly one video.
    set.capture.start();
    await pass(THREE_TURNS + 400);
    expect(set.handBack).toHaveBeenCalledTimes(1);
  },
);

test('what an abandoned recording still says changes nothing', async () => {
  const { capture, recordings, handBack } = setUp({ canRead: false });
  capture.start();
  await pass(0);
  const [first] = recordings;
  // Keeps the first recording from delivering its file when stopped, so that it can do so in the
  // middle of the second run.
  first?.stop.mockImplementation(async () => {});
  first?.onFailed();
  capture.start();
  await pass(THREE_TURNS);
  expect(capture.get().phase).toBe('saving');
  first?.finish();
  first?.onFailed();
  expect(capture.get().phase).toBe('saving');
  // The late file is deleted at once, while the second recording's video is untouched and still
  // gets handed back.
  expect(deletedVideos()).toEqual(['file:///video1']);
  await pass(400);
  expect(handBack).toHaveBeenCalledWith(expect.objectContaining({ uri: 'file:///video2' }));
});

test('a recording that begins after it was given up is stopped and dropped', async () => {
  const { camera, capture, recordings } = setUp({ canRead: false });
  // Fetched before the override, so the late call can still create a normal recording, 7 seconds
  // after it was asked for.
  const begin = camera.startRecording.getMockImplementation();
  camera.startRecording.mockImplementationOnce(async (notices) => {
    await wait(7000);
    return begin?.(notices) as ReturnType<NonNullable<typeof begin>>;
  });
  capture.start();
  await pass(7000);
  expect(capture.get().phase).toBe('align');
  expect(recordings[0]?.stop).toHaveBeenCalledTimes(1);
  expect(deletedVideos()).toEqual(['file:///video1']);
});

test('leaving ends the recording, and nothing is handed back', async () => {
  const { gate, capture, recordings, handBack } = setUp({ canRead: false });
  capture.start();
  // All turns are made, but the recording has not been stopped yet, so leave() has to see to that
  // itself.
  await pass(THREE_TURNS + 100);
  capture.leave();
  expect(gate.inFlight()).toBe(1);
  // Long enough for any timer left over from the run to show itself by a second stop or a video
  // handed back.
  await pass(20_000);
  expect(recordings[0]?.stop).toHaveBeenCalledTimes(1);
  expect(handBack).not.toHaveBeenCalled();
  expect(deletedVideos()).toEqual(['file:///video1']);
});
