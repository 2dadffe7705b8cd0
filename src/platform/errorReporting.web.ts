import type { ErrorReporting } from './errorReporting.types';
import { phoneSide } from './phone.web';

/** The browser sends no reports: they are recorded in `window.phone.calls`. */
export function initErrorReporting(): void {}

export const errorReporting: ErrorReporting = {
  exception: (error, about) => phoneSide.record('ErrorReporting', 'exception', [String(error), about]),
  message: (text, about) => phoneSide.record('ErrorReporting', 'message', [text, about]),
  breadcrumb: (crumb) => phoneSide.record('ErrorReporting', 'breadcrumb', [crumb]),
};
