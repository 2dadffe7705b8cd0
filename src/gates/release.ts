import { apiRequest } from '#/api/client';
import { outsideAddress, WEBSITE_URL } from '#/ui/links';

/** What the back end says about the app's builds. Fields may be missing; a comparison with one is then false. */
export interface AppRelease {
  /** Build and version name of the newest release. */
  versionCode: number;
  versionName: string;
  /** The lowest build that may still be used. */
  minSupportedCode: number;
  /** Where the update lies; null when that is not known. */
  apkUrl: string | null;
  /** After an update, the disclaimer and the welcome codes are accepted again. */
  reshowDisclaimersOnUpdate: boolean;
  signupV2Enabled: boolean;
}

/** An address that is not safe to open gives way to the web site, so that nobody is stuck behind a forced update. */
export function updateAddress(value: unknown): string | null {
  if (typeof value !== 'string' || value === '') return null;
  return value.startsWith('market:') ? value : (outsideAddress(value) ?? WEBSITE_URL);
}

export async function getAppRelease(): Promise<AppRelease> {
  const answer = await apiRequest<AppRelease>('/app-version');
  return {
    ...answer,
    apkUrl: updateAddress(answer.apkUrl),
    reshowDisclaimersOnUpdate: answer.reshowDisclaimersOnUpdate !== false,
    signupV2Enabled: answer.signupV2Enabled === true,
  };
}

type UpdateStatus = 'ok' | 'update' | 'force';

export function updateStatus(release: AppRelease | null, runningCode: number): UpdateStatus {
  if (!release) return 'ok';
  if (runningCode < release.minSupportedCode) return 'force';
  return runningCode < release.versionCode ? 'update' : 'ok';
}
