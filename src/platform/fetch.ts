import type { BackEndRequest } from './fetch.types';

type Sending = Pick<BackEndRequest, 'method' | 'mayArriveTwice' | 'limitMs'>;

/**
 * Go with every call to a back end. The phone's HTTP client keeps other answers on the disk, addresses beside them, sends
 * a call again by itself when its connection breaks before the answer, and waits for ever. It takes the last two headers
 * off (`scripts/android/SendOnce.java`).
 */
export const headersFor = ({
  method = 'GET',
  mayArriveTwice = method === 'GET',
  limitMs,
}: Sending): Record<string, string> => ({
  'Cache-Control': 'no-store',
  ...(!mayArriveTwice && { 'Kestrava-Send-Once': '1' }),
  ...(limitMs && { 'Kestrava-Time-Limit': String(limitMs) }),
});

/** `fetch` for back ends: nothing of the answer stays on the phone. The option `cache` has no effect there. */
export const fetchUncached = (
  url: string,
  { mayArriveTwice, limitMs, ...request }: BackEndRequest,
): Promise<Response> =>
  fetch(url, {
    ...request,
    headers: { ...request.headers, ...headersFor({ method: request.method, mayArriveTwice, limitMs }) },
  });
