/** What may leave the phone with an error report. */

export const errorReportingEnvironment = (buildEnvironment: string, isDebugBuild: boolean): string =>
  buildEnvironment === 'production' && !isDebugBuild ? 'production' : 'development';

/** An address without query and fragment, and without the person that a search (`/search/<type>/<value>`) asks for. */
export function redactUrl(url: string): string {
  let address: URL;
  try {
    address = new URL(url);
  } catch {
    return '[redacted-url]';
  }
  const pieces = address.pathname.split('/').filter(Boolean);
  const search = pieces.indexOf('search');
  if (search !== -1 && pieces[search + 2]) pieces[search + 2] = '[redacted]';
  return `${address.protocol}//${address.host}/${pieces.join('/')}`;
}

interface Breadcrumb {
  category?: string;
  data?: Record<string, unknown>;
}

export function filterBreadcrumb<Crumb extends Breadcrumb>(crumb: Crumb): Crumb | null {
  if (crumb.category === 'console') return null;
  const isRequest = crumb.category === 'fetch' || crumb.category === 'xhr';
  if (!isRequest || !crumb.data?.url) return crumb;
  return { ...crumb, data: { ...crumb.data, url: redactUrl(String(crumb.data.url)) } };
}

interface Report {
  request?: unknown;
  user?: unknown;
  contexts?: { device?: object };
}

/** Nothing that names a person, or this phone from report to report. */
export function filterEvent<Event extends Report>(event: Event): Event {
  const { contexts } = event;
  const device = contexts?.device && { ...contexts.device, id: undefined };
  return { ...event, request: undefined, user: undefined, ...(device && { contexts: { ...contexts, device } }) };
}
