import { ApiError } from '#/api/http';

export const errorMessage = (error: unknown): string =>
  error instanceof ApiError ? error.message : 'Something went wrong. Please try again.';

export const codeFromError = (error: unknown): string | undefined =>
  error instanceof ApiError ? error.code : undefined;
