import { setTimeout } from 'node:timers';

/** What goes wrong between the relay and its clients. Shares are between 0 and 1. */
export interface NetworkFaults {
  /** Each frame takes up to this long, so that later ones overtake it. */
  delayMs?: number;
  /** The share of frames that arrive twice. */
  doubled?: number;
  /** The share of frames after which the connection breaks. */
  cut?: number;
  /** The share of a client's frames at which its connection dies unnoticed: this frame and all that follow are lost. */
  dying?: number;
  /** How long a dead connection looks alive to its client. */
  dyingMs?: number;
  /** The same number gives the same sequence of faults. */
  seed?: number;
}

export function createNetworkFaults(faults: NetworkFaults = {}) {
  const { delayMs = 0, doubled = 0, cut = 0, dying = 0, dyingMs = 500, seed = 1 } = faults;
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
    dies: () => dying > 0 && random() < dying,
    dyingMs,
  };
}
