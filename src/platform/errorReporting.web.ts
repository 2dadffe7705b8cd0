import type { ErrorReporting } from './errorReporting.types';
import { phoneSide } from './phone.web';

/** A page sends no reports; whoever drives the phone finds them among its calls. */
export function initErrorReporting(): void {}

export const errorReporting: ErrorReporting = {
  exception: (error, about) => phoneSide.record('ErrorReporting', 'exception', [String(error), about]),
  message: (text, about) => phoneSide.record('ErrorReporting', 'message', [text, about]),
  breadcrumb: (crumb) => phoneSide.record('ErrorReporting', 'breadcrumb', [crumb]),
};
