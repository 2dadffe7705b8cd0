import { ApiError } from '#/api/http';

export { messageOf as errorMessage } from '#/api/http';

export const codeFromError = (error: unknown): string | undefined =>
  error instanceof ApiError ? error.code : undefined;
