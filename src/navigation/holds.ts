import { createStore } from '#/store';

const state = createStore({
  /** Fingers on something that has to be held for two seconds. */
  fingers: 0,
  /** What else keeps pages back: a completed hold whose outcome is not there yet, a countdown. */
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

export interface Hold {
  /** The two seconds are over. Pages are kept back until the outcome is there, with or without a finger. */
  complete(outcome: unknown): void;
  /** The finger has lifted, or what it rested on is gone. */
  cancel(): void;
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

  /** To be called when the finger comes down. */
  begin(): Hold {
    const lift = count('fingers');
    return {
      complete(outcome) {
        const end = count('others');
        lift();
        Promise.resolve(outcome).then(end, end);
      },
      cancel: lift,
    };
  },
};
