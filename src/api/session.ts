import { ignoreFailure, inBackground } from '#/base/inBackground';
import { createStore } from '#/base/store';
import { APP_VERSION } from '#/base/version';
import { removeWebsiteData } from '#/platform/leftovers';
import { push } from '#/platform/push';
import { storage } from '#/platform/storage';
import { finishWipes, sweep, unmarkDeletion } from '#/platform/sweep';
import { getMe, type UserProfile } from './account';
import type { AuthResult, CachedUser, RegistrationBody } from './auth';
import * as auth from './auth';
import { hideSessionNotification } from './checkinNotification';
import {
  type RefreshAnswer,
  registerRefreshHandlers,
  registerSessionInvalidHandler,
  setRefreshDeviceId,
} from './client';
import { getDeviceId, getDeviceInfo, registerDevice } from './devices';
import { createFarewell } from './farewell';
import { ApiError, isRefusal, messages, parseJson, withTimeLimit } from './http';
import { answerOf, createAttempts } from './outcome';
import { registerDeviceToken, requestNotificationPermission } from './pushRegistration';
import { idOf, isRecord, withTexts } from './records';
import { leaveSession } from './sessionLeft';
import {
  clearRefreshToken,
  clearToken,
  clearUnreadable,
  getRefreshToken,
  getToken,
  hasToken,
  saveRefreshToken,
  saveToken,
} from './tokenStore';

const USER_KEY = 'caveo_user';
/** How long a sign-out waits for the back end. */
const RELEASE_MS = 3000;
/** With a stored session the app opens after this time, even if the back end has not answered. */
const LONGEST_START_MS = 4500;

export interface SessionState {
  token: string | null;
  /**
   * Counts the access tokens that lock the app again. Those that are renewed during a start do not: the app may
   * have been unlocked by then.
   */
  lockingTokens: number;
  user: CachedUser | null;
  /** True from start until the stored session has been restored. */
  isLoading: boolean;
  /** The last sign-in asked for the date of birth. */
  dobRequired: boolean;
  /** Milliseconds since 1970; 0 until the password is changed. */
  passwordChangedAt: number;
}

/** A user record without an id is ignored: the app lock stores its PIN by user id. */
function userOf(record: unknown): CachedUser | null {
  const id = isRecord(record) ? idOf(record.id) : '';
  if (!id) return null;
  return withTexts({ ...(record as CachedUser), id }, 'workingName', 'email', 'username', 'verificationStatus');
}

const readUser = async () => userOf(parseJson((await storage.get(USER_KEY).catch(() => null)) ?? ''));

/** The same record, built from the user's profile. */
const userFromProfile = (profile: UserProfile | null): CachedUser | null => {
  const { id, workingName, email, username, verificationStatus } = profile ?? {};
  return userOf({ id, workingName, email, username, verificationStatus });
};

const isSameRecord = (a: object, b: object) => JSON.stringify(a) === JSON.stringify(b);

const storeUser = (user: CachedUser) => storage.set(USER_KEY, JSON.stringify(user));

/** One sign-in with the access tokens it has had, the newest last. */
interface Era {
  accessTokens: string[];
}

/**
 * The session with the main back end. Each sign-in and each sign-out begins a new era: answers that were asked for
 * in an earlier one change nothing any more.
 */
export function createSession() {
  const { get, patch, subscribe } = createStore<SessionState>({
    token: null,
    lockingTokens: 0,
    user: null,
    isLoading: true,
    dobRequired: false,
    passwordChangedAt: 0,
  });
  /** The account's, in memory only: the messenger's backup is locked with it. */
  let password: string | null = null;
  let era: Era = { accessTokens: [] };
  let signingOut: Promise<void> | null = null;
  let isRestoring = false;
  /** Who was signed in before, since the app was started. */
  let lastUserId: string | null = null;
  const sendApplication = createAttempts();

  const adopt = (token: string, more: Partial<SessionState> = {}) =>
    patch({ token, lockingTokens: get().lockingTokens + (isRestoring ? 0 : 1), ...more });

  function beginEra() {
    const mine = newEra();
    registerRefreshHandlers({
      readRefreshToken: getRefreshToken,
      newestFor: (token) => (mine.accessTokens.includes(token) ? (mine.accessTokens.at(-1) ?? null) : null),
      async onTokensRefreshed(answer: RefreshAnswer) {
        if (era !== mine) return;
        mine.accessTokens.push(answer.accessToken);
        const user = userOf(answer.user);
        // Until the restore knows the user, the session is not handed on.
        if (get().token) adopt(answer.accessToken, user ? { user } : {});
        await Promise.all([
          saveToken(answer.accessToken),
          answer.refreshToken && saveRefreshToken(answer.refreshToken),
          user && storeUser(user),
        ]);
      },
    });
    return mine;
  }

  function newEra() {
    era = { accessTokens: [] };
    return era;
  }

  async function restore(mine: Era) {
    const [token, known] = await Promise.all([getToken(), readUser()]);
    await finishWipes(known?.id ?? null).catch(ignoreFailure);
    if (!token || era !== mine) return;
    mine.accessTokens.push(token);
    if (known) adopt(token, { user: known });

    try {
      const profile = await getMe(token);
      if (era !== mine) return;
      if (!known) {
        const user = userFromProfile(profile);
        // A session without a user id is not restored.
        if (!user) return;
        adopt(mine.accessTokens.at(-1) ?? token, { user });
        inBackground(storeUser(user));
      }
      await registerThisDevice(false);
    } catch (error) {
      const refused = isRefusal(error, 401, 403) || (error as Partial<ApiError>).code === 'SESSION_INVALID';
      // The refusal may have started the sign-out already; the first screen waits for its end.
      if (signingOut || (refused && era === mine)) await leave(true);
    }
  }

  async function registerThisDevice(firstSignIn: boolean) {
    const mine = era;
    const device = getDeviceInfo();
    const token = device.deviceId && (await getToken());
    if (!token) return;
    const fresh = await registerDevice(token, { ...device, appVersion: APP_VERSION, firstSignIn }).catch(() => null);
    if (!fresh || era !== mine) return;
    mine.accessTokens.push(fresh);
    adopt(fresh);
    await saveToken(fresh).catch(ignoreFailure);
  }

  async function applyAuthResult(result: AuthResult, secret: string | null = null) {
    const token = auth.accessTokenOf(result);
    const user = userOf(result.user) ?? (token ? userFromProfile(await getMe(token)) : null);
    if (!token || !user) throw new ApiError(0, messages.wentWrong);
    // A sign-out that is still running would remove what is stored below. Whether it fails does not matter here.
    await signingOut?.catch(ignoreFailure);
    await finishWipes(user.id).catch(ignoreFailure);
    await clearUnreadable(user.id);
    inBackground(unmarkDeletion(user.id));
    // The alarm of an earlier user's colleague may still be shown, where the back end has ended her session.
    if (lastUserId !== null && lastUserId !== user.id) inBackground(push.hideAll());
    beginEra().accessTokens.push(token);
    password = secret;
    isRestoring = false;
    adopt(token, { user, dobRequired: result.dobRequired === true });
    await Promise.all([
      saveToken(token),
      result.refreshToken && saveRefreshToken(result.refreshToken),
      storeUser(user),
    ]);
  }

  async function login(email: string, secret: string, verify?: (() => Promise<string | null>) | null) {
    const result = await auth.login(email, secret, await verify?.());
    if (auth.isSignupResume(result)) return result;
    await applyAuthResult(result, secret);
    await registerThisDevice(true);
    return result;
  }

  async function register(body: RegistrationBody) {
    // Each attempt has sent the pictures anew.
    const { evidenceRef, livenessRef, ...details } = body;
    const result = await answerOf(sendApplication(auth.register(body), JSON.stringify(details)));
    if (auth.isPendingRegister(result) || !auth.accessTokenOf(result)) return result;
    await applyAuthResult(result, body.password);
    await registerThisDevice(true);
    const { accessToken } = result;
    if (accessToken) {
      inBackground(
        requestNotificationPermission().then((granted) => (granted ? registerDeviceToken(accessToken) : undefined)),
      );
    }
    return result;
  }

  /** One sign-out at a time: a second call waits for the first. `isOver`: the back end has ended the session. */
  function leave(isOver = false): Promise<void> {
    signingOut ??= signOut(isOver).finally(() => {
      signingOut = null;
    });
    return signingOut;
  }

  async function signOut(isOver: boolean) {
    const token = era.accessTokens.at(-1);
    lastUserId = get().user?.id ?? lastUserId;
    newEra();
    registerRefreshHandlers(null);
    patch({ token: null, user: null, dobRequired: false });
    password = null;

    // A refresh token that the phone does not give out cannot be revoked; it is removed all the same.
    const refreshToken = getRefreshToken().catch(() => null);
    const farewell = token ? createFarewell(token, refreshToken, isOver) : null;
    const released = farewell?.releasePhone();
    // What is kept on the phone goes without waiting for the back end, and the access token goes first: the user may
    // close the app at once, and a start without the token clears the rest. A step that fails does not stop the others.
    const failures: unknown[] = [];
    for (const clear of [clearToken, leaveSession, () => refreshToken.then(clearRefreshToken), () => sweep(null)]) {
      await clear().catch((error) => failures.push(error));
    }
    await withTimeLimit(RELEASE_MS, async () => released).catch(ignoreFailure);
    await withTimeLimit(RELEASE_MS, async () => farewell?.endSession()).catch(ignoreFailure);
    if (failures.length > 0) throw failures[0];
  }

  /** Clears what an earlier session has left, before anybody can sign in. */
  async function clearForNext(mine: Era) {
    // The phone may be locked and keep the token to itself. A session whose user is unknown is restored another time.
    if (await hasToken()) return;
    // Without a token, a known user tells of a sign-out during which the app was ended.
    if (await readUser()) await leaveSession();
    hideSessionNotification();
    removeWebsiteData();
    await sweep(null, era === mine);
  }

  /** `token` is the one that the changes were asked for with: after a sign-out they are another user's. */
  async function updateCachedUser(token: string, changes: Partial<CachedUser>) {
    const mine = era;
    const user = await readUser();
    if (!user || era !== mine || !mine.accessTokens.includes(token)) return;
    const changed = userOf({ ...user, ...changes }) ?? user;
    if (isSameRecord(user, changed)) return;
    patch({ user: changed });
    await storeUser(changed).catch(ignoreFailure);
  }

  return {
    get,
    subscribe,
    /** Restores the stored session and connects the HTTP client; returns what disconnects it. */
    start() {
      setRefreshDeviceId(getDeviceId());
      const mine = beginEra();
      registerSessionInvalidHandler(() => {
        if (get().token) inBackground(leave(true));
      });
      const open = () => {
        clearTimeout(timer);
        if (!get().isLoading) return;
        patch({ isLoading: false });
        const { user } = get();
        if (user) inBackground(sweep(user.id, true));
      };
      const timer = setTimeout(() => {
        if (get().token) open();
      }, LONGEST_START_MS);
      isRestoring = true;
      inBackground(
        restore(mine).finally(async () => {
          isRestoring = false;
          if (get().isLoading && !get().token) await clearForNext(mine).catch(ignoreFailure);
          open();
        }),
      );
      return () => {
        clearTimeout(timer);
        registerRefreshHandlers(null);
        registerSessionInvalidHandler(null);
      };
    },
    actions: {
      login,
      register,
      /**
       * Ends the session that this token belongs to, by its user's own wish. Where another one has begun since, it goes
       * on.
       */
      async logout(token: string | null) {
        const isPresent = token !== null && era.accessTokens.includes(token);
        // Nothing that the phone shows is for her any more, also where the back end was faster, as after a deletion.
        if (isPresent || !get().token) inBackground(push.hideAll());
        await (isPresent ? leave() : signingOut);
      },
      applyAuthResult: (result: AuthResult) => applyAuthResult(result),
      updateCachedUser,
      /** `token` is the one that the date of birth was given with. */
      clearDobRequired(token: string) {
        if (era.accessTokens.includes(token)) patch({ dobRequired: false });
      },
      /** Null after a restart, until the next sign-in. */
      getBackupPassword: () => password,
      /** `token` is the one that the password was changed with. */
      notePasswordChanged(token: string, changed: string) {
        if (!era.accessTokens.includes(token)) return;
        password = changed;
        patch({ passwordChangedAt: Date.now() });
      },
    },
  };
}

export type Session = ReturnType<typeof createSession>;
