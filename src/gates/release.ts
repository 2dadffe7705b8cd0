import { apiRequest } from '#/api/client';
import { outsideAddress } from '#/ui/links';

/** What the back end says about the app's builds. Fields may be missing; a comparison with one is then false. */
export interface AppRelease {
  /** Build and version name of the newest release. */
  versionCode: number;
  versionName: string;
  /** The lowest build that may still be used. */
  minSupportedCode: number;
  /** Where the update package lies, or null when it is not known or not safe to open. */
  apkUrl: string | null;
  /** After an update, the disclaimer and the welcome codes are accepted again. */
  reshowDisclaimersOnUpdate: boolean;
  signupV2Enabled: boolean;
}

export async function getAppRelease(): Promise<AppRelease> {
  const answer = await apiRequest<AppRelease | null>('/app-version');
  // An empty answer holds no record.
  if (!answer) throw new Error('The answer holds no release record');
  return {
    ...answer,
    apkUrl: outsideAddress(answer.apkUrl),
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
