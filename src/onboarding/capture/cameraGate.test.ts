/*
 * Pins down when the camera gate lets a call through, how leaving waits for calls under way, and
 * which failures are reported. Each test starts from `openGate`, then changes conditions or lets
 * calls overlap. Time is faked, so the waits are checked to the millisecond.
 */
import { type CameraCall, createCameraGate } from './cameraGate';

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/**
 * `foreground` is not set, since a new gate already counts it as true; the tests that get a photo
 * through rely on this.
 */
function openGate() {
  const reports: [CameraCall, unknown][] = [];
  const gate = createCameraGate((call, error) => reports.push([call, error]));
  gate.set('focused', true);
  gate.set('ready', true);
  return { gate, reports };
}

const after = <Result>(ms: number, result: Result) =>
  new Promise<Result>((resolve) => setTimeout(() => resolve(result), ms));
/**
 * Returns a function, so the rejected promise comes into being only when the gate makes the call.
 */
const fail = (error: unknown) => () => Promise.reject(error);

test.each(['focused', 'foreground', 'ready'] as const)('lets nothing through while it is not %s', async (condition) => {
  const { gate } = openGate();
  const call = jest.fn(() => 'picture');
  gate.set(condition, false);
  expect(await gate.run('takeSnapshot', call)).toBeUndefined();
  expect(call).not.toHaveBeenCalled();
  gate.set(condition, true);
  expect(await gate.run('takeSnapshot', call)).toBe('picture');
});

test('a screen that is being left may still end its recording, and nothing else', async () => {
  const { gate } = openGate();
  await gate.leave();
  expect(await gate.run('takePhoto', () => 'photo')).toBeUndefined();
  expect(await gate.runWhilePresent('stopRecording', () => 'stopped')).toBe('stopped');
  gate.reopen();
  expect(await gate.run('takePhoto', () => 'photo')).toBe('photo');
  // Closing is final: the `reopen` after it changes nothing, and even ending a recording is
  // refused.
  gate.close();
  gate.reopen();
  expect(gate.isOpen()).toBe(false);
  expect(await gate.runWhilePresent('stopRecording', () => 'stopped')).toBeUndefined();
});

test('leaving waits for the last call, but not for ever', async () => {
  const { gate } = openGate();
  const left = jest.fn();
  // Two calls overlap on purpose. Leaving has to wait for the slower one, so nothing may resolve
  // at 300 ms or at 499.
  gate.run('takeSnapshot', () => after(300, ''));
  gate.run('takePhoto', () => after(500, ''));
  gate.leave().then(left);
  await jest.advanceTimersByTimeAsync(499);
  expect(left).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(1);
  expect(left).toHaveBeenCalled();

  const gaveUp = jest.fn();
  gate.reopen();
  // Longer than the gate is willing to wait: leaving gives up after 2000 ms, but the call itself
  // goes on and still counts as in flight.
  gate.run('takePhoto', () => after(5000, ''));
  gate.leave().then(gaveUp);
  await jest.advanceTimersByTimeAsync(1999);
  expect(gaveUp).not.toHaveBeenCalled();
  await jest.advanceTimersByTimeAsync(1);
  expect(gaveUp).toHaveBeenCalled();
  expect(gate.inFlight()).toBe(1);
});

test('a failing call answers nothing and is reported once, unless the camera is being taken away', async () => {
  const { gate, reports } = openGate();
  // Fails at 100 ms, after `leave` has begun, so it must end as undefined without a report.
  const leaving = gate.run('takeSnapshot', () => after(100, '').then(fail('too late')));
  gate.leave();
  await jest.advanceTimersByTimeAsync(100);
  expect(await leaving).toBeUndefined();
  expect(reports).toEqual([]);

  gate.reopen();
  // Two failures of the same kind of call give one report, with the first error. A different call
  // is still reported, even if it throws at once and returns no promise.
  await gate.run('takeSnapshot', fail('no picture'));
  await gate.run('takeSnapshot', fail('no picture again'));
  await gate.run('takePhoto', () => {
    throw new Error('camera gone');
  });
  expect(reports).toEqual([
    ['takeSnapshot', 'no picture'],
    ['takePhoto', new Error('camera gone')],
  ]);
  // Failed calls must be counted out as well, or a later `leave` would wait for them in vain.
  expect(gate.inFlight()).toBe(0);
});
