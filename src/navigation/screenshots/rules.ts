import type { ScreenshotAllowance } from '#/api/launcher';
import { pageFacts, type RouteName } from '../pages';

/** Why the page in front may be captured at this moment, or null when it may not. */
export function screenshotAllowedFor(
  route: RouteName | null | undefined,
  overlayVisible: boolean,
  allowances: readonly ScreenshotAllowance[],
  now = Date.now(),
): 'always' | ScreenshotAllowance | null {
  const app = overlayVisible ? 'messages' : route && pageFacts(route).screenshots;
  if (app === 'always') return 'always';
  return allowances.find(({ app_key, until }) => app_key === app && Date.parse(until) > now) ?? null;
}

/** An allowance is withdrawn this long after its end. */
const LAPSE_GRACE_MS = 500;
/** A timer cannot wait longer. */
const LONGEST_DELAY_MS = 2147483000;

/** How long to wait before withdrawing what ends at `until`; not a number when that cannot be read. */
export const lapseDelay = (until: string, now = Date.now()): number =>
  Math.min(Date.parse(until) - now + LAPSE_GRACE_MS, LONGEST_DELAY_MS);
