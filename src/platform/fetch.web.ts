/** A header would need the back end's permission (CORS); uploads are never cached. */
export const uncachedHeaders: Record<string, string> = {};

export const fetchUncached = (url: string, request: RequestInit): Promise<Response> =>
  fetch(url, { ...request, cache: 'no-store' });
