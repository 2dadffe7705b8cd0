/** Ignores a failure that nobody can do anything about; in development it is printed. */
export function ignoreFailure(error: unknown): void {
  if (process.env.NODE_ENV === 'development') console.warn('Ignored:', error);
}

/** Lets something run by itself, whatever comes of it. */
export const inBackground = (work: Promise<unknown>): void => void work.catch(ignoreFailure);
