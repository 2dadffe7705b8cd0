import { createRecorder, MAX_NOTE_MS } from './recorder';

const note = { mime: 'audio/mp4', b64: 'AAAA', durationMs: 1200 };
const settle = () => new Promise((resolve) => setTimeout(resolve, 0));

function setUp(stop: () => Promise<typeof note | null> = async () => note) {
  const calls: string[] = [];
  const recorder = createRecorder();
  recorder.attach({
    start: () => calls.push('start') > 0,
    stop() {
      calls.push('stop');
      return stop();
    },
    cancel: () => calls.push('cancel'),
    prepareSend: () => (sent) => sent && calls.push('send'),
  });
  return { recorder, calls };
}

type Step = (recorder: ReturnType<typeof createRecorder>) => void;
const slide =
  (dx: number, dy: number): Step =>
  (recorder) =>
    recorder.move(dx, dy);
const lift: Step = (recorder) => recorder.release();

test.each<[string, Step[], string[]]>([
  ['lifting the finger sends', [lift], ['start', 'stop', 'send']],
  ['far to the left gives up', [slide(-61, 0), lift], ['start', 'cancel']],
  ['exactly 60 points change nothing', [slide(-60, -60), lift], ['start', 'stop', 'send']],
  ['coming back sends after all', [slide(-61, 0), slide(-50, 0), lift], ['start', 'stop', 'send']],
  ['upwards it goes on without the finger', [slide(-61, -61), lift], ['start']],
  ['a locked one is sent by its button', [slide(0, -61), lift, (r) => r.sendLocked()], ['start', 'stop', 'send']],
  ['or thrown away', [slide(0, -61), slide(-99, 0), lift, (r) => r.cancelLocked()], ['start', 'cancel']],
  ['a page that goes takes it along', [slide(0, -61), (r) => r.close()], ['start', 'cancel']],
  ['twice lifted is once sent', [lift, lift], ['start', 'stop', 'send']],
])('%s', async (_, steps, expected) => {
  const { recorder, calls } = setUp();
  recorder.press();
  for (const step of steps) step(recorder);
  await settle();
  recorder.close();
  expect(calls.slice(0, expected.length)).toEqual(expected);
  expect(calls.filter((call) => call === 'send')).toHaveLength(expected.includes('send') ? 1 : 0);
});

const interrupt: Step = (recorder) => void recorder.interrupt();

test.each<[string, { steps: Step[]; calls: string[]; waits: boolean }]>([
  ['locked: it waits for the user', { steps: [slide(0, -61), interrupt], calls: ['start', 'stop'], waits: true }],
  ['held: lifting the finger sends nothing', { steps: [interrupt, lift], calls: ['start', 'stop'], waits: true }],
  ['twice: it is stopped once', { steps: [interrupt, interrupt], calls: ['start', 'stop'], waits: true }],
  ['then sent', { steps: [interrupt, (r) => r.sendLocked()], calls: ['start', 'stop', 'send'], waits: false }],
  ['then thrown away', { steps: [interrupt, (r) => r.cancelLocked()], calls: ['start', 'stop'], waits: false }],
  ['while given up', { steps: [slide(-61, 0), interrupt, lift], calls: ['start', 'cancel'], waits: false }],
])('a recording is interrupted, %s', async (_, { steps, calls: expected, waits }) => {
  const { recorder, calls } = setUp();
  recorder.press();
  for (const step of steps) step(recorder);
  await settle();
  expect(calls).toEqual(expected);
  expect(recorder.get().isRecording).toBe(waits);
});

test('a recording ends before it is too large to send', () => {
  jest.useFakeTimers();
  const { recorder, calls } = setUp();
  recorder.press();
  jest.advanceTimersByTime(MAX_NOTE_MS);
  jest.useRealTimers();
  expect(calls).toEqual(['start', 'stop']);
  expect(recorder.get()).toMatchObject({ isLocked: true, elapsed: MAX_NOTE_MS });
});

test.each([null, { ...note, b64: '' }, { ...note, durationMs: 200 }])('%j is not sent', async (recorded) => {
  const { recorder, calls } = setUp(async () => recorded);
  recorder.press();
  recorder.release();
  await settle();
  expect(calls).toEqual(['start', 'stop']);

  recorder.press();
  await recorder.interrupt();
  expect(recorder.get().isRecording).toBe(false);
});
