import { apiRequest } from './client';

/** One sub-app as the back end offers it to this user. */
export interface AccessibleApp {
  app_key: string;
  label: string;
  subtitle?: string;
  /** "live", "coming_soon", "maintenance" or "hidden". */
  state?: string | null;
  /** The older form of the state, read only where `state` is missing. */
  is_live?: boolean;
  /** This user may go in while the sub-app is in maintenance. */
  owner_bypass?: boolean;
  /** A web address that the tile opens instead of the app's own page. */
  external_url?: string;
  maintenance_message?: string;
  /** When the sub-app is expected back: ISO 8601. */
  maintenance_until?: string;
  /** The user's roles in the sub-app, such as "professional" and "landlord". */
  roles?: string[];
}

/** A short-lived token for one target: the only way in which another back end or a page acts for the user. */
export interface HandoffTokenResult {
  token: string;
}

/** Until when screenshots of one sub-app are allowed. */
export interface ScreenshotAllowance {
  app_key: string;
  until: string;
}

export interface ScreenshotAccess {
  /** Every screen may be captured, until `until` where that is given. */
  allowed: boolean;
  until?: string;
  apps: ScreenshotAllowance[];
}

export const myApps = (token: string) => apiRequest<{ apps: AccessibleApp[] }>('/launcher/apps', { token });

export const handoffToken = (token: string, targetApp: string) =>
  apiRequest<HandoffTokenResult>('/launcher/handoff-token', {
    method: 'POST',
    token,
    body: { targetApp },
    idempotent: true,
  });

export const appScreenshotAccess = (token: string) =>
  apiRequest<ScreenshotAccess>('/users/me/screenshot-access', { token });

export const screenshotAllowances = () => apiRequest('/launcher/screenshots');
