import { createStore } from '#/base/store';

export interface Loaded<Value> {
  /** The last answer; undefined until there is one. */
  value: Value | undefined;
  /** Why the newest load has failed: what is shown may be out of date. */
  error: Error | null;
  isLoading: boolean;
}

/**
 * What is known of something on the back end. A failed load never takes away what was known, and an answer counts only
 * until one has arrived that was asked for later.
 */
export function createLoaded<Value>() {
  const { get, set, patch, subscribe } = createStore<Loaded<Value>>({
    value: undefined,
    error: null,
    isLoading: false,
  });
  let asked = 0;
  let answered = 0;

  function put(value: Value) {
    asked += 1;
    answered = asked;
    set({ value, error: null, isLoading: false });
  }

  return {
    get,
    subscribe,

    /** Resolves with what is known then, or undefined if this load has failed. */
    async load(read: () => Promise<Value>): Promise<Value | undefined> {
      asked += 1;
      const turn = asked;
      patch({ isLoading: true });
      try {
        const value = await read();
        if (turn < answered) return get().value;
        answered = turn;
        set({ value, error: null, isLoading: turn < asked });
        return value;
      } catch (error) {
        if (turn === asked) patch({ error: error as Error, isLoading: false });
        return undefined;
      }
    },

    /** Takes what an action has answered or changed: newer than every load that is still under way. */
    put,

    /** Changes what is known, if anything is. */
    change(update: (value: Value) => Value) {
      const { value } = get();
      if (value !== undefined) put(update(value));
    },

    /** Answers that are still under way are dropped, and what was known is forgotten. */
    clear() {
      asked += 1;
      answered = asked;
      set({ value: undefined, error: null, isLoading: false });
    },
  };
}
