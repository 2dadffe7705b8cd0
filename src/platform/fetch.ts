import type { BackEndRequest } from './fetch.types';

interface Sending {
  method?: string;
  mayArriveTwice?: boolean;
}

/**
 * Go with every call to a back end. The phone's HTTP client keeps other answers on the disk, addresses beside them, and
 * sends a call again by itself when its connection breaks before the answer. It takes the second header off
 * (`scripts/android/SendOnce.java`).
 */
export const headersFor = ({ method = 'GET', mayArriveTwice = method === 'GET' }: Sending): Record<string, string> => ({
  'Cache-Control': 'no-store',
  ...(!mayArriveTwice && { 'Kestrava-Send-Once': '1' }),
});

/** `fetch` for back ends: nothing of the answer stays on the phone. The option `cache` has no effect there. */
export const fetchUncached = (url: string, { mayArriveTwice, ...request }: BackEndRequest): Promise<Response> =>
  fetch(url, {
    ...request,
    headers: { ...request.headers, ...headersFor({ method: request.method, mayArriveTwice }) },
  });
