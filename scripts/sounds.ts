/** Makes the sounds of calls and alarms: `node --import tsx scripts/sounds.ts`. */
import { writeFileSync } from 'node:fs';

interface Tone {
  frequencies: number[];
  seconds: number;
}

/** Samples in a second: enough for tones, and as few as a telephone's. */
const RATE = 8000;
const LOUDNESS = 0.4;
/** Tones begin and end softly, or they would click. */
const FADE_SECONDS = 0.02;

const silence = (seconds: number): Tone => ({ frequencies: [], seconds });

const ring = [{ frequencies: [660], seconds: 0.35 }, { frequencies: [880], seconds: 0.45 }, silence(1.2)];

const siren = [
  { frequencies: [940, 1880], seconds: 0.3 },
  { frequencies: [700, 1400], seconds: 0.3 },
];

const sounds: Record<string, Tone[]> = {
  ringtone: ring,
  ringback: [{ frequencies: [425], seconds: 1 }, silence(3)],
  // A notification plays its sound once. A call rings for 45 seconds at most.
  alarm: Array.from({ length: 50 }, () => siren).flat(),
  incoming_call: Array.from({ length: 15 }, () => ring).flat(),
};

function samples({ frequencies, seconds }: Tone): number[] {
  return Array.from({ length: seconds * RATE }, (_, index) => {
    const time = index / RATE;
    const fade = Math.min(1, time / FADE_SECONDS, (seconds - time) / FADE_SECONDS);
    const wave = frequencies.reduce((sum, frequency) => sum + Math.sin(2 * Math.PI * frequency * time), 0);
    return Math.round(wave * fade * LOUDNESS * 127) + 128;
  });
}

/** A WAV file of one channel with 8 bits for each sample. */
function wav(tones: Tone[]): Buffer {
  const data = Buffer.from(tones.flatMap(samples));
  const header = Buffer.alloc(44);
  header.write('RIFF', 0);
  header.writeUInt32LE(36 + data.length, 4);
  header.write('WAVEfmt ', 8);
  header.writeUInt32LE(16, 16);
  header.writeUInt16LE(1, 20);
  header.writeUInt16LE(1, 22);
  header.writeUInt32LE(RATE, 24);
  header.writeUInt32LE(RATE, 28);
  header.writeUInt16LE(1, 32);
  header.writeUInt16LE(8, 34);
  header.write('data', 36);
  header.writeUInt32LE(data.length, 40);
  return Buffer.concat([header, data]);
}

for (const [name, tones] of Object.entries(sounds)) {
  writeFileSync(new URL(`../src/assets/sounds/${name}.wav`, import.meta.url), wav(tones));
}
