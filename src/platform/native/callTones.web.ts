/** A tone for so many seconds, then silence, again and again. */
interface Ring {
  frequency: number;
  toneSeconds: number;
  everySeconds: number;
}

const RINGTONE: Ring = { frequency: 660, toneSeconds: 0.8, everySeconds: 2 };
const RINGBACK: Ring = { frequency: 425, toneSeconds: 1, everySeconds: 4 };

function createTone({ frequency, toneSeconds, everySeconds }: Ring) {
  let stop: (() => void) | null = null;
  return {
    start() {
      if (stop) return;
      const context = new AudioContext();
      const beep = () => {
        const tone = new OscillatorNode(context, { frequency });
        tone.connect(new GainNode(context, { gain: 0.1 })).connect(context.destination);
        tone.start();
        tone.stop(context.currentTime + toneSeconds);
      };
      beep();
      const timer = setInterval(beep, everySeconds * 1000);
      stop = () => {
        clearInterval(timer);
        void context.close();
      };
    },
    stop() {
      stop?.();
      stop = null;
    },
  };
}

const ringtone = createTone(RINGTONE);
const ringback = createTone(RINGBACK);

export const startRingtone = ringtone.start;
export const stopRingtone = ringtone.stop;
export const startRingback = ringback.start;
export const stopRingback = ringback.stop;
