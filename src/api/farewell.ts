import { ignoreFailure } from '#/base/inBackground';
import * as auth from './auth';
import { renewTokens } from './client';
import { signOutCurrentDevice } from './devices';
import { isRefusal } from './http';
import { releasePushToken } from './pushRegistration';

/**
 * The last calls of a session that has ended on this phone. `tokens` are what the phone kept of it.
 *
 * `isOver`: the back end has ended the session itself. Otherwise an access token that has expired is renewed once, in
 * memory only: the phone would stay in the list of signed-in devices.
 */
export function createFarewell(accessToken: string, refreshToken: Promise<string | null>, isOver: boolean) {
  let tokens = refreshToken.then((refresh) => ({ accessToken, refreshToken: refresh }));
  let mayRenew = !isOver;

  async function renewed() {
    const old = await tokens;
    const fresh = old.refreshToken ? await renewTokens(old.refreshToken) : null;
    return typeof fresh === 'object' ? { ...old, ...fresh } : old;
  }

  async function ask<Answer>(call: (token: string) => Promise<Answer>): Promise<Answer> {
    try {
      return await call((await tokens).accessToken);
    } catch (error) {
      if (!mayRenew || !isRefusal(error, 401)) throw error;
      mayRenew = false;
      tokens = renewed();
      return call((await tokens).accessToken);
    }
  }

  return {
    /** Once the session has ended the back end refuses both calls, and pushes would go on reaching this phone. */
    async releasePhone() {
      await releasePushToken(ask);
      await ask(signOutCurrentDevice).catch(ignoreFailure);
    },
    async endSession() {
      const { refreshToken: newest } = await tokens;
      if (newest) await auth.logout(newest);
    },
  };
}
