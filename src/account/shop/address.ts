import { config } from '#/base/config';

export const SHOP_BASE_URL = config.shopUrl;

/** Where the shop opens. Without a hand-off token the person is not signed in there. */
export function shopAddress(base: string, handoffToken: string | undefined, bottomInset: number): string {
  const rest = `binset=${Math.round(bottomInset)}&inapp=1`;
  return handoffToken ? `${base}/handoff?t=${encodeURIComponent(handoffToken)}&${rest}` : `${base}?${rest}`;
}
