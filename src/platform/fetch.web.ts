import type { BackEndRequest } from './fetch.types';

/** Headers would need the back end's permission (CORS); uploads are never cached. */
export const headersFor = (_request: { method?: string }): Record<string, string> => ({});

export const fetchUncached = (
  url: string,
  { mayArriveTwice: _, limitMs: __, ...request }: BackEndRequest,
): Promise<Response> => fetch(url, { ...request, cache: 'no-store' });
