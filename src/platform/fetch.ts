/** Goes with every call to a back end. The phone's HTTP client keeps other answers on the disk, addresses beside them. */
export const uncachedHeaders: Record<string, string> = { 'Cache-Control': 'no-store' };

interface UncachedRequest extends RequestInit {
  headers?: Record<string, string>;
}

/** `fetch` for back ends: nothing of the answer stays on the phone. The option `cache` has no effect there. */
export const fetchUncached = (url: string, request: UncachedRequest): Promise<Response> =>
  fetch(url, { ...request, headers: { ...request.headers, ...uncachedHeaders } });
