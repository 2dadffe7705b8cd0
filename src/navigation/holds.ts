import { createStore } from '#/base/store';

const state = createStore({
  /** Fingers on something that has to be held for two seconds. */
  fingers: 0,
  /** What else keeps pages back: a raise whose outcome is not there yet, a countdown. */
  others: 0,
});

/** Counts one more until the returned function is called, once or more often. */
function count(what: 'fingers' | 'others') {
  let isCounted = true;
  state.patch({ [what]: state.get()[what] + 1 });
  return () => {
    if (isCounted) state.patch({ [what]: state.get()[what] - 1 });
    isCounted = false;
  };
}

/**
 * Holds under way in the whole app. No page opens by itself while there is one, and no gate comes up under a finger:
 * either would take away what the finger rests on.
 */
export const holds = {
  subscribe: state.subscribe,
  isUnderFinger: () => state.get().fingers > 0,
  isUnderWay: () => state.get().fingers + state.get().others > 0,

  /** Keeps pages from opening by themselves until the returned function is called. */
  keepPagesBack: () => count('others'),

  /** To be called when a finger comes down; the returned function when it has lifted, or what it rested on is gone. */
  begin: () => count('fingers'),
};
