/** A value that outlives a screen. Screens read it through `useSyncExternalStore(store.subscribe, store.get)`. */
export function createStore<Value>(initial: Value) {
  let value = initial;
  const listeners = new Set<() => void>();

  function set(next: Value) {
    value = next;
    for (const listener of listeners) listener();
  }

  return {
    get: () => value,
    set,
    /** Changes some members and keeps the others. */
    patch: (changes: Partial<Value>) => set({ ...value, ...changes }),
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
  };
}
