export const pause = (ms: number) => new Promise<void>((resolve) => setTimeout(resolve, ms));

/** The answer if it comes in time, else nothing: no camera call may hold the user for good. */
export function within<Answer>(ms: number, answer: Promise<Answer>): Promise<Answer | undefined> {
  return new Promise((resolve, reject) => {
    const limit = setTimeout(() => resolve(undefined), ms);
    answer.then(resolve, reject).finally(() => clearTimeout(limit));
  });
}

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
