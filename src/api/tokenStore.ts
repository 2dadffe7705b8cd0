import { credentials } from '#/platform/credentials';

// The tokens of the main back end's session, as the phone keeps them.

const SESSION = 'caveo_session';
const REFRESH = 'caveo_refresh';

export const getToken = async () => (await credentials.get(SESSION).catch(() => null))?.password ?? null;
/** True also while the phone is locked and `getToken` answers null. Fails where the store cannot be asked. */
export const hasToken = () => credentials.has(SESSION);
export const saveToken = (token: string) => credentials.set(SESSION, { username: 'token', password: token });
export const clearToken = () => credentials.remove(SESSION);

/** Fails where the store cannot be read: a session without a refresh token would end. */
export const getRefreshToken = async () => (await credentials.get(REFRESH))?.password ?? null;
export const saveRefreshToken = (token: string) => credentials.set(REFRESH, { username: 'refresh', password: token });
export const clearRefreshToken = () => credentials.remove(REFRESH);

/**
 * For somebody who has just signed in. An entry whose key a system update has broken neither opens nor takes anything new:
 * the next start would sign her out again, and her PIN would never be right.
 */
export const clearUnreadable = (userId: string) =>
  Promise.allSettled(
    ([SESSION, REFRESH, `caveo_pin_${userId}`] as const).map((name) =>
      credentials.get(name).catch(() => credentials.remove(name)),
    ),
  );
