import type { Clock } from './services';

export type Scope = 'self' | 'peer';
export type Details = Record<string, string | number | boolean>;
export type OnDiagnostic = (name: string, detail: Details, urgent?: boolean) => void;

const REPORT_WINDOW_MS = 600000;
const PENDING_LIMIT = 1000000;

export const errorText = (error: unknown) => (error instanceof Error ? error.message.slice(0, 120) : typeof error);

/** Reports the first call of its kind at once; later ones are counted into the next report, ten minutes on. */
export function createRateLimit(clock: Clock, onDiagnostic: OnDiagnostic) {
  const reports = new Map<string, { lastAt: number; pending: number }>();

  return (name: string, scope: Scope, extra: Details = {}) => {
    const members = Object.keys(extra).sort();
    const key = [name, scope, members.map((member) => `${member}=${extra[member]}`).join(',')].join(':');
    const report = reports.get(key) ?? { lastAt: 0, pending: 0 };
    reports.set(key, report);
    report.pending = Math.min(report.pending + 1, PENDING_LIMIT);
    if (clock.now() - report.lastAt < REPORT_WINDOW_MS) return;
    onDiagnostic(name, { scope, ...extra, ...(report.pending > 1 && { count: report.pending }) });
    report.lastAt = clock.now();
    report.pending = 0;
  };
}
