import {
  AudioModule,
  type AudioPlayer,
  type AudioRecorder,
  createAudioPlayer,
  type RecordingOptions,
  RecordingPresets,
} from 'expo-audio';
import { deleteFile } from '../../files';
import { phoneFile } from '../../phoneFiles';
import type { VoiceNote } from '../voiceNote';
import { endPlayer } from './players';
import { setPlaysInSilentMode } from './silentMode';

/** Enough for a voice; a note of ten minutes can still be sent. */
const VOICE = { sampleRate: 22050, numberOfChannels: 1, bitRate: 32000 };

let recorder: AudioRecorder | null = null;
let playing: { player: AudioPlayer; end(): void } | null = null;

async function endRecording() {
  const ended = recorder;
  recorder = null;
  if (!ended) return null;
  const durationMs = Math.round(ended.currentTime * 1000);
  await ended.stop();
  const uri = ended.uri ?? '';
  ended.release();
  return { uri, durationMs };
}

/** Counts the ends: a note that was stopped while it was being started stays silent. */
let stops = 0;

function stopPlaying() {
  stops += 1;
  const ended = playing;
  playing = null;
  if (!ended) return;
  endPlayer(ended.player);
  ended.end();
}

export const voiceNote: VoiceNote = {
  async start() {
    // The preset writes AAC into an MPEG-4 file.
    const options = { ...RecordingPresets.HIGH_QUALITY, ...VOICE } as RecordingOptions;
    recorder = new AudioModule.AudioRecorder(options);
    await recorder.prepareToRecordAsync(options);
    recorder.record();
  },

  async stop() {
    const recorded = await endRecording();
    if (!recorded) return null;
    const { uri, durationMs } = recorded;
    const b64 = await phoneFile(uri).base64();
    deleteFile(uri);
    return { mime: 'audio/mp4', b64, durationMs };
  },

  async cancel() {
    const recorded = await endRecording();
    if (recorded) deleteFile(recorded.uri);
  },

  async play(mime, base64) {
    stopPlaying();
    const before = stops;
    await setPlaysInSilentMode(true);
    if (stops !== before) return;
    // Played from memory: a decrypted note never lies on the disk.
    const player = createAudioPlayer({ uri: `data:${mime};base64,${base64}` });
    const ended = new Promise<void>((resolve) => {
      playing = { player, end: resolve };
    });
    player.addListener('playbackStatusUpdate', ({ didJustFinish, error }) => {
      if ((didJustFinish || error) && playing?.player === player) stopPlaying();
    });
    player.play();
    await ended;
  },

  async stopPlaying() {
    stopPlaying();
  },
};
