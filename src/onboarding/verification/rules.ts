import type { TextKey } from '#/i18n';

const CODE = /^error:([a-z0-9]+)$/i;

/** The widget's own error code inside a reason. */
export const verifyReasonCode = (reason?: string | null): string | null => CODE.exec(reason ?? '')?.[1] ?? null;

const REASONS = new Map<string, TextKey>([
  ['', 'signupV2.verify_failed'],
  ['no_answer', 'signupV2.verify_failed'],
  ['page_error', 'signupV2.verify_failed'],
  ['render', 'signupV2.verify_failed'],
  ['timeout', 'signupV2.verify_slow'],
  ['unsupported', 'signupV2.verify_browser'],
]);

/** By how the code begins; the first that fits holds. */
const CODES: [start: RegExp, key: TextKey][] = [
  [/^200100$/, 'signupV2.verify_clock'],
  [/^1105/, 'signupV2.verify_browser'],
  [/^1106/, 'signupV2.verify_slow'],
  [/^(1101|1102|1104|400)/, 'signupV2.verify_setup'],
  [/^[36]/, 'signupV2.verify_blocked'],
  [/^100/, 'signupV2.verify_failed'],
];

/** The text for a failed verification. */
export function verifyReasonKey(reason?: string | null): TextKey {
  const known = (reason ?? '').toLowerCase();
  const code = known.startsWith('error:') ? known.slice('error:'.length) : null;
  const key = code === null ? REASONS.get(known) : CODES.find(([start]) => start.test(code))?.[1];
  return key ?? 'signupV2.verify_other';
}
