/** For a failure that neither the app nor the user can do anything about. In development it is printed. */
export function ignoreFailure(error: unknown): void {
  if (process.env.NODE_ENV === 'development') console.warn('Ignored:', error);
}

/** What a log says about a failure. */
export const reasonOf = (error: unknown) => (error instanceof Error ? error.message : error);

/** For work that nothing waits for and whose failure changes nothing. */
export const inBackground = (work: Promise<unknown>): void => void work.catch(ignoreFailure);
