import { createStore } from '#/base/store';

/** Counts what has come by itself; 0 while a finger meets everything. */
const turn = createStore(0);
let turns = 0;

/**
 * For a second after something has come by itself, a finger that was on its way to what stood there before meets nothing.
 * The tab bar, and what stands in its place, take a finger at once: there only alarms are raised.
 */
export const deafSecond = {
  get: turn.get,
  subscribe: turn.subscribe,
  begin() {
    turns += 1;
    turn.set(turns);
  },
  /** The second is over, or what had come is gone again. */
  end() {
    if (turn.get()) turn.set(0);
  },
};
