import { createBackEndClock } from '#/api/backEndClock';
import {
  ApiError,
  DEFAULT_TIMEOUT_MS,
  isRefusal,
  isTimeout,
  isUnreadable,
  unreadable,
  withTimeLimit,
} from '#/api/http';
import type { Change } from '#/api/outcome';
import { config } from '#/base/config';
import { ignoreFailure } from '#/base/inBackground';
import { startCounting } from '#/platform/elapsed';
import { fetchUncached } from '#/platform/fetch';

interface RequestOptions {
  method?: 'GET' | 'POST' | 'DELETE';
  body?: object;
  session?: string;
}

export interface MessengerSession {
  /** The bearer token of every request and of the relay. */
  session: string;
  userId: string;
  /** The chosen handle, without the at sign. */
  username?: string;
  usernameChosen?: boolean;
  findable?: boolean;
  photo?: string;
  photoShown?: boolean;
}

export interface PublishedBundle {
  identityKey: string;
  signedPreKey: string;
  oneTimePreKeys: string[];
}

/** A bundle as the back end hands it to a peer, with at most one one-time key. */
export interface FetchedBundle {
  identityKey: string;
  signedPreKey: string;
  oneTimePreKey?: string;
}

export interface DeviceRegistration extends PublishedBundle {
  deviceId: string;
  /** Empty for a first device. */
  cert: string;
  platform?: string;
  label?: string;
}

export interface DeviceBundle {
  deviceId: string;
  identityKey: string;
  signedPreKey: string;
  cert?: string;
}

interface ListedDevice {
  deviceId: string;
  platform: string;
  label: string;
  addedAt: number;
  lastUsedAt: number;
  cert?: string;
}

export interface LinkRequest {
  deviceId: string;
  platform: string;
  label: string;
  identityKey: string;
}

export interface UserReport {
  reportedUserId: string;
  reportedHandle: string;
  reason: string;
  text: string;
  messages: { from: 'me' | 'reported'; body: string; ts: number }[];
}

export type HandleStatus = 'available' | 'ok' | 'taken' | 'reserved' | 'error' | 'invalid';

/** The status of a refused call; undefined when the call got no answer. */
export function statusOf(error: unknown): number | undefined {
  const status = error instanceof Error ? / -> (\d{3})$/.exec(error.message)?.[1] : undefined;
  return status === undefined ? undefined : Number(status);
}

const part = encodeURIComponent;

function readJson(path: string, text: string) {
  try {
    return JSON.parse(text);
  } catch {
    throw new ApiError(0, `${path} -> no JSON`);
  }
}

/**
 * The back end may end a session while it is in use. The messenger's parts go on naming it by the token that they know;
 * this is the one that has taken its place.
 */
const renewedTokens = new Map<string, string>();
export const presentToken = (session: string): string => renewedTokens.get(session) ?? session;

const RENEWAL_PAUSE_MS = 10_000;

/**
 * Every call of the messenger's back end. Nothing is retried here but a call in a session that was over. A refused call
 * fails with "<path> -> <status>", one without an answer in time with "<path> -> timeout".
 */
export function createRest(base: string) {
  let openAgain: ((session: string) => Promise<string>) | undefined;
  let opening: Promise<void> | undefined;
  let sinceOpened = () => Number.POSITIVE_INFINITY;
  const clock = createBackEndClock();

  /** Calls that fail together share one new session. Where that is refused as well, another would not help. */
  async function renew(session: string) {
    if (sinceOpened() < RENEWAL_PAUSE_MS) return;
    opening ??= Promise.resolve(openAgain?.(session))
      .then((token) => {
        if (!token) return;
        renewedTokens.set(session, token);
        sinceOpened = startCounting();
      })
      .finally(() => {
        opening = undefined;
      });
    await opening;
  }

  async function req<Result = unknown>(path: string, options: RequestOptions = {}): Promise<Result> {
    const { session } = options;
    if (!session) return send(path, options);
    const token = presentToken(session);
    try {
      return await send(path, { ...options, session: token });
    } catch (error) {
      if (!isRefusal(error, 401)) throw error;
      if (presentToken(session) === token) await renew(session).catch(ignoreFailure);
      if (presentToken(session) === token) throw error;
      return send(path, { ...options, session: presentToken(session) });
    }
  }

  async function send<Result = unknown>(
    path: string,
    { method = 'GET', body, session }: RequestOptions = {},
  ): Promise<Result> {
    const request = async (signal: AbortSignal) => {
      const askedAt = Date.now();
      const response = await fetchUncached(base + path, {
        method,
        headers: { 'content-type': 'application/json', ...(session && { authorization: `Bearer ${session}` }) },
        body: body && JSON.stringify(body),
        limitMs: DEFAULT_TIMEOUT_MS,
        signal,
      });
      const text = await response.text();
      if (!response.ok) {
        // The back end promises a status and no words. A web page is a gateway's.
        const isFromBackEnd = !isUnreadable(text);
        throw new ApiError(response.status, `${path} -> ${response.status}`, undefined, undefined, isFromBackEnd);
      }
      const answer = readJson(path, text);
      clock.noteAnswer(response.headers.get('date'), askedAt, Date.now());
      return answer;
    };
    return withTimeLimit(DEFAULT_TIMEOUT_MS, request).catch((error) => {
      throw isTimeout(error) ? new Error(`${path} -> timeout`) : error;
    });
  }

  const get = <Result>(session: string, path: string) => req<Result>(path, { session });
  const post = <Result = unknown>(session: string, path: string, body?: object) =>
    req<Result>(path, { method: 'POST', session, body });

  const resolveUserId = (session: string, userId: string) =>
    get<{ username?: string; photo?: string }>(session, `/messages/user/${part(userId)}`);
  const getFindable = (session: string) => get<{ findable: boolean }>(session, '/messages/findable');

  return {
    req,
    /** The relay's clock, which is that of these answers. */
    clock,
    /** How a session that the back end has ended is opened again. Gives the new token. */
    renewWith(open: typeof openAgain) {
      openAgain = open;
    },

    redeemHandoff: (token: string) =>
      req<MessengerSession>('/messages/auth/handoff', { method: 'POST', body: { token } }),

    checkUsername: (session: string, handle: string) =>
      get<{ status: HandleStatus }>(session, `/messages/username/check?u=${part(handle)}`),
    /** Claims a handle for good. It answers the one that the account has then, perhaps from an earlier claim. */
    setUsername: (session: string, userId: string, username: string): Change<string> => ({
      async send() {
        const answer = await post<{ status?: HandleStatus }>(session, '/messages/username', { username });
        // The code says why not.
        if (answer?.status !== 'ok') throw new ApiError(409, '', undefined, answer?.status ?? 'invalid');
        return username;
      },
      find: async () => (await resolveUserId(session, userId)).username ?? false,
    }),
    resolveUsername: (session: string, handle: string) =>
      get<{ userId: string; username: string; avatar?: string; photo?: string }>(
        session,
        `/messages/resolve?username=${part(handle)}`,
      ),
    resolveUserId,
    setPhotoShown: (session: string, shown: boolean): Change => ({
      send: () => post(session, '/messages/photo', { shown }),
    }),
    getFindable,
    setFindable: (session: string, on: boolean): Change => ({
      send: () => post(session, '/messages/findable', { on }),
      find: async () => (await getFindable(session)).findable === on,
    }),

    shareCodeExists: (session: string) => get<{ exists: boolean }>(session, '/messages/sharecode'),
    /** Makes a new code, which ends the old one. No call gives it a second time. */
    mintShareCode: (session: string): Change<{ code: string }> => ({
      async send() {
        const answer = await post<{ code: string }>(session, '/messages/sharecode');
        if (!answer?.code) throw unreadable();
        return answer;
      },
    }),
    redeemShareCode: (session: string, code: string) =>
      post<{ userId: string; username?: string }>(session, '/messages/sharecode/redeem', { code }),

    publishKeys: (session: string, bundle: PublishedBundle) => post(session, '/keys', bundle),
    fetchKeys: (session: string, userId: string) => get<FetchedBundle>(session, `/keys/${part(userId)}`),

    publishDeviceKeys: (session: string, device: DeviceRegistration) => post(session, '/messages/devices/keys', device),
    removeDeviceKey: (session: string, deviceId: string) =>
      req(`/messages/devices/${part(deviceId)}`, { method: 'DELETE', session }),
    listDeviceBundles: (session: string, userId: string) =>
      get<{ devices?: DeviceBundle[] }>(session, `/messages/devices/${part(userId)}/bundles`),
    claimDevicePreKey: (session: string, userId: string, deviceId: string) =>
      post<FetchedBundle>(session, `/messages/devices/${part(userId)}/${part(deviceId)}/claim`),
    uploadDevicePreKeys: (session: string, deviceId: string, oneTimePreKeys: string[]) =>
      post(session, '/messages/devices/prekeys', { deviceId, oneTimePreKeys }),
    countDevicePreKeys: (session: string, deviceId: string) =>
      get<{ count: number }>(session, `/messages/devices/prekeys/count?deviceId=${part(deviceId)}`),
    listDevices: (session: string) => get<{ devices?: ListedDevice[] }>(session, '/messages/devices/list'),

    listLinkRequests: (session: string) =>
      get<{ requests?: LinkRequest[] }>(session, '/messages/devices/link-requests'),
    getLinkStatus: (session: string, deviceId: string) =>
      get<{ status: string }>(session, `/messages/devices/link-request/status?deviceId=${part(deviceId)}`),
    approveLinkReq: (session: string, deviceId: string, cert: string) =>
      post(session, '/messages/devices/approve', { deviceId, cert }),
    rejectLinkReq: (session: string, deviceId: string) => post(session, '/messages/devices/reject', { deviceId }),

    async fetchTurn(session: string) {
      const answer = await get<{ iceServers: object[] }>(session, '/messages/turn');
      if (!Array.isArray(answer?.iceServers)) throw unreadable();
      return answer;
    },
    blockUser: (session: string, userId: string) => post(session, '/messages/block', { userId }),
    unblockUser: (session: string, userId: string) => post(session, '/messages/unblock', { userId }),
    /** No call tells whether it has arrived. */
    submitReport: (session: string, report: UserReport): Change => ({
      send: () => post(session, '/messages/report', report),
    }),
  };
}

export type Rest = ReturnType<typeof createRest>;

export const rest = createRest(config.messengerUrl);
