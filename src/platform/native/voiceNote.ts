import { ignoreFailure } from '#/base/inBackground';
import { requestMicrophone } from '../permissions';
import { nativeModule } from './module';

export interface RecordedVoice {
  mime: string;
  b64: string;
  durationMs: number;
}

export interface VoiceNote {
  start(): Promise<void>;
  stop(): Promise<RecordedVoice | null>;
  /** Ends the recording and keeps nothing of it. */
  cancel(): Promise<void>;
  /** Settles when the playback has ended, by itself or by `stopPlaying`. */
  play(mime: string, base64: string): Promise<void>;
  stopPlaying(): Promise<void>;
}

const voiceNote = nativeModule<VoiceNote>('VoiceNote');

const REASON = { title: 'Microphone access', message: 'Allow the microphone to record a voice note.' };

/** The latest start. Null once it was stopped or cancelled, so that a permission given later starts nothing. */
let recording: { started: Promise<boolean> } | null = null;

/** Asks for the microphone and records. A refusal or failure shows when the recording is stopped: there is none. */
export function startVoiceRecording(): void {
  if (!voiceNote.start) return;
  const earlier = cancelVoiceRecording().catch(ignoreFailure);
  const begin = async () => {
    await earlier;
    if (!(await requestMicrophone(REASON)) || recording !== own) return false;
    await voiceNote.start?.();
    return true;
  };
  const own = { started: Promise.resolve(false) };
  recording = own;
  own.started = begin().catch(() => false);
}

/** Ends the running start or recording; true when there is something to end on the native side. */
async function endRecording(): Promise<boolean> {
  const ending = recording;
  recording = null;
  return (await ending?.started) ?? false;
}

/** What was recorded, or null when nothing was. */
export async function stopVoiceRecording(): Promise<RecordedVoice | null> {
  try {
    return (await endRecording()) ? ((await voiceNote.stop?.()) ?? null) : null;
  } catch {
    return null;
  }
}

export async function cancelVoiceRecording(): Promise<void> {
  if (await endRecording()) await voiceNote.cancel?.();
}

/** Settles when the playback has ended. */
export async function playVoiceNote(mime: string, base64: string): Promise<void> {
  await voiceNote.play?.(mime, base64);
}

export async function stopVoiceNote(): Promise<void> {
  await voiceNote.stopPlaying?.();
}
