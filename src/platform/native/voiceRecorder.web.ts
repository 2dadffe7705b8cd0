import { base64Of } from './pickMedia.web';
import type { RecordedVoice } from './voiceNote';

const BITS_PER_SECOND = 32_000;

let recording: { recorder: MediaRecorder; pieces: Blob[]; startedAt: number } | null = null;
let playing: { sound: HTMLAudioElement; end(): void } | null = null;

export async function start(): Promise<void> {
  const stream = await navigator.mediaDevices.getUserMedia({ audio: true });
  const recorder = new MediaRecorder(stream, { audioBitsPerSecond: BITS_PER_SECOND });
  const pieces: Blob[] = [];
  recorder.ondataavailable = ({ data }) => pieces.push(data);
  recorder.start();
  recording = { recorder, pieces, startedAt: Date.now() };
}

export async function stop(): Promise<RecordedVoice | null> {
  const ended = recording;
  recording = null;
  if (!ended) return null;
  const { recorder, pieces, startedAt } = ended;
  const durationMs = Date.now() - startedAt;
  await new Promise((resolve) => {
    recorder.onstop = resolve;
    recorder.stop();
  });
  // Releases the microphone.
  for (const track of recorder.stream.getTracks()) track.stop();
  // The recorder itself forgets its type in some browsers once it has stopped.
  const mime = pieces[0]?.type.split(';')[0] ?? '';
  return { mime, b64: await base64Of(new Blob(pieces, { type: mime })), durationMs };
}

export const cancel = async (): Promise<void> => void (await stop());

export async function play(mime: string, base64: string): Promise<void> {
  stopPlaying();
  const sound = new Audio(`data:${mime};base64,${base64}`);
  const ended = new Promise<void>((resolve) => {
    playing = { sound, end: resolve };
    sound.onended = sound.onerror = () => resolve();
  });
  await sound.play();
  await ended;
}

export function stopPlaying(): void {
  playing?.sound.pause();
  playing?.end();
  playing = null;
}
