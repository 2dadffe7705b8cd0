import { errorReportingEnvironment, filterBreadcrumb, filterEvent, redactUrl } from './errorReporting.rules';

const origin = 'https://api.example:8443';

test.each([
  [`${origin}/search/phone/%2B447700900101?x=1`, `${origin}/search/phone/[redacted]`],
  [`${origin}/reports//mine/#top`, `${origin}/reports/mine`],
  [`${origin}/search/phone`, `${origin}/search/phone`],
  [`${origin}/a/search/x/y/search/p/q`, `${origin}/a/search/x/[redacted]/search/p/q`],
  ['https://user:secret@api.example/path', 'https://api.example/path'],
  [origin, `${origin}/`],
  ['/search/phone/1', '[redacted-url]'],
])('%s is reported as %s', (url, reported) => {
  expect(redactUrl(url)).toBe(reported);
});

test('breadcrumbs carry no console lines and no whole addresses', () => {
  const request = { category: 'xhr', data: { method: 'GET', url: `${origin}/me?token=1` } };
  expect(filterBreadcrumb({ category: 'console', data: { url: origin } })).toBeNull();
  expect(filterBreadcrumb(request)).toEqual({ category: 'xhr', data: { method: 'GET', url: `${origin}/me` } });
  expect(filterBreadcrumb({ category: 'navigation' })).toEqual({ category: 'navigation' });
});

test('reports name neither the user nor the phone', () => {
  const event = { message: 'x', user: { id: 'u1' }, contexts: { device: { id: 'phone', model: 'Pixel 9' }, os: {} } };
  expect(filterEvent(event)).toEqual({ message: 'x', contexts: { device: { model: 'Pixel 9' }, os: {} } });
  expect(filterEvent({ request: { url: origin } })).toEqual({});
});

test('the library starts without the name that it gave the installation, and with the same user on all phones', () => {
  const steps: unknown[] = [];
  jest.isolateModules(() => {
    jest.doMock('#/base/config', () => ({ config: { errorReportingDsn: 'https://key@reports.example/1' } }));
    jest.doMock('./phoneFiles', () => ({
      documentFolder: () => 'documents',
      phoneFile: (...path: string[]) => ({ exists: true, delete: () => steps.push(path.join('/')) }),
    }));
    jest.doMock('@sentry/react-native', () => ({
      reactNativeTracingIntegration: () => ({}),
      init: () => steps.push('start'),
      setUser: (user: object) => steps.push(user),
    }));
    (require('./errorReporting') as typeof import('./errorReporting')).initErrorReporting();
  });
  expect(steps).toEqual(['documents/INSTALLATION', 'start', { id: 'user' }]);
});

test.each([
  ['production', false, 'production'],
  ['production', true, 'development'],
  ['staging', false, 'development'],
])('a %s build, for debugging: %s, reports as %s', (environment, isDebug, reported) => {
  expect(errorReportingEnvironment(environment, isDebug)).toBe(reported);
});
