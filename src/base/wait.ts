/** Timers stand still while a phone has the app in the background: it may take much longer. */
export const wait = (ms: number): Promise<void> => new Promise((resolve) => setTimeout(resolve, ms));

/** The answer if it comes in time, else nothing. */
export function within<Answer>(ms: number, answer: Promise<Answer>): Promise<Answer | undefined> {
  return new Promise((resolve, reject) => {
    const limit = setTimeout(() => resolve(undefined), ms);
    answer.then(resolve, reject).finally(() => clearTimeout(limit));
  });
}

/** The pauses between attempts: each is twice as long as the one before, up to `longestMs`. */
export function growingPauses(firstMs: number, longestMs = Number.POSITIVE_INFINITY) {
  let nextMs = firstMs;

  function next(): number {
    const ms = nextMs;
    nextMs = Math.min(2 * ms, longestMs);
    return ms;
  }

  return {
    next,
    /** Waits for the next of them. */
    wait: () => wait(next()),
    /** After a success they begin anew. */
    reset() {
      nextMs = firstMs;
    },
  };
}
