/**
 * Screens subscribe to what they read. While a watch runs its reader, every read of state leaves a check behind that
 * tells whether another read would give the same; the reader runs again only after one of them has failed.
 */
type Check = () => boolean;

let checks: Check[] | null = null;

/** Called by everything that holds state, whenever it is read. */
export function noteRead(isCurrent: Check) {
  checks?.push(isCurrent);
}

/** Remembers the result of the last reader. */
export function createWatch<Value>(): (read: () => Value) => Value {
  let last: { read: () => Value; value: Value; checks: Check[] } | undefined;

  return (read) => {
    if (last?.read !== read || !last.checks.every((isCurrent) => isCurrent())) {
      const outer = checks;
      const own: Check[] = [];
      checks = own;
      try {
        last = { read, value: read(), checks: own };
      } finally {
        checks = outer;
      }
    }
    // A watch inside another one: the outer value depends on the same state.
    checks?.push(...last.checks);
    return last.value;
  };
}

/** One value that screens can watch. */
interface Cell<Value> {
  get(): Value;
  set(value: Value): void;
}

export type Changes = ReturnType<typeof createChanges>;

/** Notifies listeners of every change. Their watches tell whether it concerns them. */
export function createChanges() {
  const listeners = new Set<() => void>();
  const changes = {
    tell() {
      for (const listener of [...listeners]) listener();
    },
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    cell<Value>(initial: Value): Cell<Value> {
      let value = initial;
      return {
        get() {
          const read = value;
          noteRead(() => value === read);
          return read;
        },
        set(next) {
          if (next === value) return;
          value = next;
          changes.tell();
        },
      };
    },
  };
  return changes;
}
