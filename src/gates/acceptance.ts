import { parseJson } from '#/api/http';
import { APP_VERSION_CODE } from '#/base/version';
import type { ValueName } from '#/platform/kept';
import { storage } from '#/platform/storage';
import type { AppRelease } from './release';

/** An accepted text: its version, and the build of the app that showed it. */
export interface Acceptance {
  version: number;
  code: number;
}

/** The stored acceptance; null when there is none or it cannot be read. */
export async function loadAcceptance(key: ValueName): Promise<Acceptance | null> {
  const stored = parseJson((await storage.get(key).catch(() => null)) ?? '') as Partial<Acceptance> | null;
  if (typeof stored?.version !== 'number') return null;
  return { version: stored.version, code: typeof stored.code === 'number' ? stored.code : 0 };
}

export const acceptanceOf = (version: number): Acceptance => ({ version, code: APP_VERSION_CODE });

export const storeAcceptance = (key: ValueName, acceptance: Acceptance): Promise<void> =>
  storage.set(key, JSON.stringify({ ...acceptance, acceptedAt: new Date().toISOString() }));

/** An older version never counts; an older build counts only where the release record says so. */
export function isAcceptanceCurrent(
  acceptance: Acceptance | null | undefined,
  version: number,
  release: Pick<AppRelease, 'reshowDisclaimersOnUpdate'> | null,
  runningCode = APP_VERSION_CODE,
): boolean {
  if (!acceptance || acceptance.version < version) return false;
  return release?.reshowDisclaimersOnUpdate === false || acceptance.code >= runningCode;
}
