import { ApiError } from '#/api/http';

/** What a screen shows when a call has failed. */
export const messageOf = (error: unknown): string =>
  error instanceof ApiError ? error.message : 'Something went wrong. Please try again.';
