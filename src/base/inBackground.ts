/** For a failure that neither the app nor the user can do anything about. In development it is printed. */
export function ignoreFailure(error: unknown): void {
  // biome-ignore lint/suspicious/noConsole: only in development, and therefore whole.
  if (process.env.NODE_ENV === 'development') console.warn('Ignored:', error);
}

/** For work that nothing waits for and whose failure changes nothing. */
export const inBackground = (work: Promise<unknown>): void => void work.catch(ignoreFailure);
