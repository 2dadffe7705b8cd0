import { createStore } from '#/store';

const DEAF_MS = 1000;

const state = createStore(false);
let timer: ReturnType<typeof setTimeout> | undefined;

/**
 * For a second after something has come by itself, a finger that was on its way to what stood there before meets nothing.
 * The tab bar, and what stands in its place, take a finger at once: there only alarms are raised.
 */
export const deafSecond = {
  get: state.get,
  subscribe: state.subscribe,
  begin() {
    clearTimeout(timer);
    timer = setTimeout(end, DEAF_MS);
    if (!state.get()) state.set(true);
  },
  /** What had come is gone again. */
  end,
};

function end() {
  clearTimeout(timer);
  if (state.get()) state.set(false);
}
