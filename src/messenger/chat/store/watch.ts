import { isAppActive } from '#/platform/appState';
import { startCounting } from '#/platform/elapsed';

/**
 * Screens subscribe to what they read. While a watch runs its reader, every read of state leaves a check behind that
 * tells whether another read would give the same; the reader runs again only after one of them has failed.
 */
type Check = () => boolean;

let checks: Check[] | null = null;
/** Rises with every change of state: what was checked since the last one needs no other look. */
let changeCount = 0;

/** Called by everything that holds state, whenever it is read. */
export function noteRead(isCurrent: Check) {
  checks?.push(isCurrent);
}

/** Runs the work without leaving checks behind, or with checks of its own. */
function withChecks<Result>(own: Check[] | null, work: () => Result): Result {
  const outer = checks;
  checks = own;
  try {
    return work();
  } finally {
    checks = outer;
  }
}

/** Remembers the result of the last reader. */
export function createWatch<Value>(): (read: () => Value) => Value {
  let last: { read: () => Value; value: Value; checks: Check[]; checkedAt: number } | undefined;

  function look(read: () => Value): Value {
    const isKnown =
      last?.read === read &&
      (last.checkedAt === changeCount || withChecks(null, () => last?.checks.every((isCurrent) => isCurrent())));
    if (last && isKnown) {
      last.checkedAt = changeCount;
      return last.value;
    }
    const own: Check[] = [];
    const value = withChecks(own, read);
    last = { read, value, checks: own, checkedAt: changeCount };
    return value;
  }

  return (read) => {
    const value = look(read);
    // A watch inside another one: the outer value depends on this one alone.
    noteRead(() => look(read) === value);
    return value;
  };
}

/** One watch for each id: what is read of it stays the same object until it changes, so lists draw only changed rows. */
export function createWatches<Value>(read: (id: string) => Value): (id: string) => Value {
  const watches = new Map<string, () => Value>();
  return (id) => {
    let watched = watches.get(id);
    if (!watched) {
      const watch = createWatch<Value>();
      const readThis = () => read(id);
      watched = () => watch(readThis);
      watches.set(id, watched);
    }
    return watched();
  };
}

/** One value that screens can watch. */
interface Cell<Value> {
  get(): Value;
  set(value: Value): void;
}

export type Changes = ReturnType<typeof createChanges>;

/** Screens draw what arrives in a burst this often, and answer touches in between. */
const BURST_PAUSE_MS = 100;

/** Notifies listeners of changes. Their watches tell whether it concerns them. */
export function createChanges() {
  const listeners = new Set<() => void>();
  let sinceTold = () => Number.POSITIVE_INFINITY;
  let timer: ReturnType<typeof setTimeout> | undefined;
  /** How many pieces of work are running whose changes are told together. */
  let gathering = 0;
  let hasGathered = false;

  function tellNow() {
    clearTimeout(timer);
    timer = undefined;
    sinceTold = startCounting();
    for (const listener of [...listeners]) listener();
  }

  function tellGathered() {
    hasGathered = false;
    const rest = BURST_PAUSE_MS - sinceTold();
    // In the background no timer runs.
    if (rest <= 0 || !isAppActive()) tellNow();
    else timer ??= setTimeout(tellNow, rest);
  }

  const changes = {
    /** Called after every change of state. */
    tell() {
      changeCount += 1;
      if (gathering > 0) hasGathered = true;
      else tellNow();
    },
    /**
     * For what arrives from outside: its changes are told once, when the work is done. Where much arrives, they wait a
     * moment for those that follow. Reads give what holds at any time.
     */
    gather<Result>(work: () => Result): Result {
      gathering += 1;
      try {
        return work();
      } finally {
        gathering -= 1;
        if (gathering === 0 && hasGathered) tellGathered();
      }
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
