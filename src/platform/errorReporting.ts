import * as Sentry from '@sentry/react-native';
import { config } from '#/base/config';
import { ignoreFailure } from '#/base/inBackground';
import { errorReportingEnvironment, filterBreadcrumb, filterEvent } from './errorReporting.rules';
import type { ErrorReporting } from './errorReporting.types';
import { documentFolder, phoneFile } from './phoneFiles';

/** The library names each installation, in a file of its own. Without the file, every start has another name. */
function forgetInstallation() {
  try {
    const file = phoneFile(documentFolder(), 'INSTALLATION');
    if (file.exists) file.delete();
  } catch (error) {
    ignoreFailure(error);
  }
}

/** Called once, while the program loads. */
export function initErrorReporting(): void {
  if (!config.errorReportingDsn) return;
  forgetInstallation();
  Sentry.init({
    dsn: config.errorReportingDsn,
    environment: errorReportingEnvironment(config.environment, __DEV__),
    // Sessions carry an id that stays the same from start to start.
    enableAutoSessionTracking: false,
    tracesSampleRate: 0.2,
    sendDefaultPii: false,
    attachScreenshot: false,
    attachViewHierarchy: false,
    beforeBreadcrumb: filterBreadcrumb,
    beforeSend: filterEvent,
    beforeSendTransaction: filterEvent,
    // Requests are left out of the traces: their addresses would name the people that are searched for.
    integrations: [Sentry.reactNativeTracingIntegration({ traceFetch: false, traceXHR: false })],
  });
  // Crashes of the phone's own side are not filtered: without a user they would carry the name of the installation.
  Sentry.setUser({ id: 'user' });
}

export const errorReporting: ErrorReporting = {
  exception: (error, about) => void Sentry.captureException(error, about),
  message: (text, about) => void Sentry.captureMessage(text, about),
  breadcrumb: (crumb) => Sentry.addBreadcrumb(crumb),
};
