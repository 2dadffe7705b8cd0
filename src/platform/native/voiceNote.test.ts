import type { RecordedVoice, VoiceNote } from './voiceNote';

const recorded: RecordedVoice = { mime: 'audio/mp4', b64: 'AAAA', durationMs: 1200 };

/** The bridge with a recorder that notes its calls, and a microphone permission that the test gives. */
function phone() {
  const calls: string[] = [];
  const recorder: Partial<VoiceNote> = {
    start: async () => void calls.push('start'),
    stop: async () => {
      calls.push('stop');
      return recorded;
    },
    cancel: async () => void calls.push('cancel'),
  };
  const answers: ((isGranted: boolean) => void)[] = [];
  let bridge = {} as typeof import('./voiceNote');
  jest.isolateModules(() => {
    jest.doMock('./module', () => ({ nativeModule: () => recorder }));
    jest.doMock('../permissions', () => ({
      requestMicrophone: () => new Promise((resolve) => answers.push(resolve)),
    }));
    bridge = require('./voiceNote');
  });
  const permit = async (isGranted: boolean) => {
    await new Promise((resolve) => setImmediate(resolve));
    answers.shift()?.(isGranted);
  };
  return { ...bridge, calls, permit };
}

test('a recording that was permitted is answered once', async () => {
  const { startVoiceRecording, stopVoiceRecording, calls, permit } = phone();
  startVoiceRecording();
  await permit(true);
  expect(await stopVoiceRecording()).toEqual(recorded);
  expect(await stopVoiceRecording()).toBeNull();
  expect(calls).toEqual(['start', 'stop']);
});

test.each(['stopVoiceRecording', 'cancelVoiceRecording'] as const)(
  'the microphone stays off when permission comes after %s',
  async (end) => {
    const bridge = phone();
    bridge.startVoiceRecording();
    const ended = bridge[end]();
    await bridge.permit(true);
    await ended;
    expect(bridge.calls).toEqual([]);
  },
);

test('a refused microphone answers no recording, and a new start ends an earlier recording', async () => {
  const { startVoiceRecording, stopVoiceRecording, calls, permit } = phone();
  startVoiceRecording();
  await permit(false);
  expect(await stopVoiceRecording()).toBeNull();

  startVoiceRecording();
  await permit(true);
  startVoiceRecording();
  await permit(true);
  expect(await stopVoiceRecording()).toEqual(recorded);
  expect(calls).toEqual(['start', 'cancel', 'start', 'stop']);
});
