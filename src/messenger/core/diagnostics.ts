import { cleanText } from '#/base/log';
import { errorReporting } from '#/platform/errorReporting';
import type { ErrorReporting } from '#/platform/errorReporting.types';
import { GROUP_CHANGES } from './envelope';

type Details = Record<string, unknown>;
type Known = Record<string, string | number | boolean>;

const THROTTLE_WINDOW_MS = 60000;
const DETAIL_KEYS = new Set([
  'scope',
  'stage',
  'route',
  'err',
  'hadX3dh',
  'noSession',
  'reestablished',
  'total',
  'cursor',
  'received',
  'count',
  'hadOpk',
  'opkFound',
  'change',
  'reason',
  'kind',
]);

export function cleanDetail(detail?: Details): Known {
  const clean: Known = {};
  for (const [key, value] of Object.entries(detail ?? {})) {
    if (!DETAIL_KEYS.has(key)) continue;
    if (key === 'kind') clean.kind = GROUP_CHANGES.some((change) => change === value) ? String(value) : 'unknown';
    else if (typeof value === 'boolean' || Number.isFinite(value)) clean[key] = value as boolean | number;
    else if (typeof value === 'string') clean[key] = cleanText(value);
  }
  return clean;
}

/**
 * Failures of the messenger's background work never reach a screen; they go to the error-reporting client, without a
 * word about who or what they concern. Of each name and scope one warning a minute is enough.
 */
export function createDiagnostics(client: ErrorReporting) {
  const lastSent = new Map<string, number>();

  return (name: string, detail?: Details, isError = false, now = Date.now()) => {
    try {
      const diag = /^[a-z][a-z0-9_]{0,63}$/.test(name) ? name : 'unknown';
      const extra = cleanDetail(detail);
      const scope = extra.scope === 'self' || extra.scope === 'peer' ? extra.scope : undefined;
      const tags = { area: 'messages', diag, ...(scope && { scope }) };
      const text = `Messages: ${diag}`;
      if (isError) {
        client.exception(new Error(text), { tags, extra });
        return;
      }

      leaveBreadcrumb(client, diag, extra);
      const key = scope ? `${diag}:${scope}` : diag;
      const last = lastSent.get(key);
      if (last !== undefined && now - last < THROTTLE_WINDOW_MS) return;
      lastSent.set(key, now);
      client.message(text, { level: 'warning', tags, extra });
    } catch {
      // Reporting a failure must not make another one.
    }
  };
}

function leaveBreadcrumb(client: ErrorReporting, message: string, data: Known) {
  try {
    client.breadcrumb({ category: 'messages', message, data, level: 'info' });
  } catch {
    // The warning itself matters more.
  }
}

export const forwardMessagesDiagnostic = createDiagnostics(errorReporting);
