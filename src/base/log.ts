/**
 * Removes what could tell of a person: addresses, numbers, names in quotation marks, keys and tokens. What fails may quote
 * an answer of a back end or a stored text, and others can read what an app writes into the phone's log.
 */
export function cleanText(text: string): string {
  return text
    .replace(/\?\S+/g, '?<redacted>')
    .replace(/[0-9a-f]{8}(-[0-9a-f]{4}){3}-[0-9a-f]{12}/gi, '<id>')
    .replace(/(\/[\w-]+\/[\w-]+)\/\S+/g, '$1/<redacted>')
    .replace(/["“][^"”]*["”]/g, '<text>')
    .replace(/\+?\d[\d ()-]{5,}\d/g, '<number>')
    .replace(/[\w+/=-]{20,}/g, '<redacted>')
    .slice(0, 160);
}

const write =
  (level: 'warn' | 'error') =>
  (area: string, what: string, reason?: unknown): void => {
    const text = reason instanceof Error ? reason.message : reason;
    if (text === undefined) console[level](`[${area}] ${what}`);
    else console[level](`[${area}] ${what}:`, typeof text === 'string' ? cleanText(text) : typeof text);
  };

/** What the app says about its background work: the area, what has failed, and the error. */
export const log = { warn: write('warn'), error: write('error') };
