import { createStore } from '#/store';

export interface Reading<Value> {
  /** The last answer; undefined until there is one. */
  value: Value | undefined;
  /** The newest read has failed: the value may be out of date. */
  hasFailed: boolean;
  isLoading: boolean;
}

/**
 * What is known of something on the back end. A failed read never takes away what was known, and an answer counts only
 * until one has been heard that was asked for later.
 */
export function createReading<Value>(initial?: Value) {
  const { get, set, patch, subscribe } = createStore<Reading<Value>>({
    value: initial,
    hasFailed: false,
    isLoading: false,
  });
  let asked = 0;
  let heard = 0;

  return {
    get,
    subscribe,

    async load(read: () => Promise<Value>) {
      asked += 1;
      const turn = asked;
      patch({ isLoading: true });
      try {
        const value = await read();
        if (turn < heard) return;
        heard = turn;
        set({ value, hasFailed: false, isLoading: turn < asked });
      } catch {
        if (turn === asked) patch({ hasFailed: true, isLoading: false });
      }
    },

    /** Takes what an action has answered or changed: newer than every read that is still out. */
    put(value: Value) {
      asked += 1;
      heard = asked;
      set({ value, hasFailed: false, isLoading: false });
    },
  };
}
