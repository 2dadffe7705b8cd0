/** Timers that end together. */
export function createTimers() {
  let running: ReturnType<typeof setTimeout>[] = [];
  return {
    after: (ms: number, action: () => void) => void running.push(setTimeout(action, ms)),
    every: (ms: number, action: () => void) => void running.push(setInterval(action, ms)),
    clear() {
      // One function ends both kinds.
      for (const timer of running) clearTimeout(timer);
      running = [];
    },
  };
}
