import { setTimeout } from 'node:timers';

/** How badly frames travel. Shares are between 0 and 1. */
export interface Weather {
  /** Each frame takes up to this long, so that later ones overtake it. */
  delayMs?: number;
  /** The share of frames that arrive twice. */
  doubled?: number;
  /** The share of frames after which the connection breaks. */
  cut?: number;
  /** The same number brings the same luck. */
  seed?: number;
}

export function createWeather({ delayMs = 0, doubled = 0, cut = 0, seed = 1 }: Weather = {}) {
  let state = seed;
  const random = () => {
    state = (state * 48271) % 2147483647;
    return state / 2147483647;
  };

  return {
    carry(deliver: () => void) {
      const copies = random() < doubled ? 2 : 1;
      for (let copy = 0; copy < copies; copy += 1) {
        if (delayMs === 0) deliver();
        else setTimeout(deliver, random() * delayMs);
      }
    },
    cuts: () => random() < cut,
  };
}
