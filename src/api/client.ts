import { config } from '#/base/config';
import { ignoreFailure } from '#/base/inBackground';
import {
  ApiError,
  answerError,
  DEFAULT_TIMEOUT_MS,
  FAST_FIRST_ATTEMPT_MS,
  fetchWithTimeout,
  isTimeout,
  isUnreadable,
  messages,
  networkError,
  parseJson,
  uploadWithProgress,
  withTimeLimit,
} from './http';

export const API_BASE_URL = config.apiBaseUrl;

interface ApiRequestOptions {
  method?: string;
  /** Any JSON value, or a multipart form. */
  body?: unknown;
  token?: string | null;
  /** Marks a call other than GET as safe to send twice. */
  idempotent?: boolean;
  /** It is sent once, but does no harm when the phone's HTTP client sends it again by itself. */
  mayArriveTwice?: boolean;
  headers?: Record<string, string>;
  /**
   * For a call that the user has held a button for, such as an alarm: the token is renewed for it even where that did
   * not help before.
   */
  isHeldFor?: boolean;
  /** Calls it off, as long as it has not been answered. */
  until?: AbortSignal;
}

export interface RefreshAnswer {
  accessToken: string;
  refreshToken?: string;
  user?: object;
}

/** How this client reaches the session it works for. One record stands for one session. */
interface RefreshHandlers {
  readRefreshToken(): Promise<string | null>;
  onTokensRefreshed(answer: RefreshAnswer): Promise<void>;
  /**
   * The session's newest access token, for one that it has had; null for any other. A call with a token of an earlier
   * session thus changes nothing in the present one, however late it was made.
   */
  newestFor(token: string): string | null;
}

type RefreshOutcome = { token: string } | 'refused' | 'unreachable';

let session: RefreshHandlers | null = null;
let onSessionInvalid: (() => void) | null = null;
let deviceId: string | null = null;
let refreshing: Promise<RefreshOutcome> | null = null;
/** Calls that were refused even with a renewed token. They do not renew it again until one of them succeeds. */
const refusedAnyway = new Set<string>();

export function registerRefreshHandlers(handlers: RefreshHandlers | null) {
  session = handlers;
  refreshing = null;
  refusedAnyway.clear();
}

/** Whether the session that this access token belongs to has ended. */
export const isSessionOver = (token: string | null): boolean => !token || !session?.newestFor(token);

export function registerSessionInvalidHandler(handler: (() => void) | null) {
  onSessionInvalid = handler;
}

export function setRefreshDeviceId(id: string | null) {
  deviceId = id;
}

/** One call of the main back end: resolves with the JSON answer or null, rejects with `ApiError`. */
export async function apiRequest<Answer = null>(
  path: string,
  options: ApiRequestOptions = {},
  isRetry = false,
): Promise<Answer> {
  const { method = 'GET', body, token, idempotent, headers, isHeldFor = false, until } = options;
  const call = `${method} ${path.replace(/\?.*/, '')}`;
  const repeatable = method === 'GET' || idempotent === true;
  const mayArriveTwice = repeatable || options.mayArriveTwice;
  const isForm = body instanceof FormData;

  const answer = await fetchWithTimeout(
    API_BASE_URL + path,
    {
      method,
      headers: {
        ...(body !== undefined && !isForm && { 'Content-Type': 'application/json' }),
        ...(token && { Authorization: `Bearer ${token}` }),
        ...headers,
      },
      ...(body !== undefined && { body: isForm ? body : JSON.stringify(body) }),
      mayArriveTwice,
      until,
    },
    DEFAULT_TIMEOUT_MS,
    repeatable ? 1 : 0,
    repeatable ? FAST_FIRST_ATTEMPT_MS : DEFAULT_TIMEOUT_MS,
  ).catch((error) => {
    throw networkError(error);
  });

  if (answer.ok) {
    // A web page is no success: the app would say that "I'm safe" has arrived.
    if (isUnreadable(answer.text)) throw new ApiError(0, messages.unreachable);
    refusedAnyway.delete(call);
    return parseJson(answer.text) as Answer;
  }

  const failure = answerError(answer.status, answer.text);
  failure.maybeSentTwice = method !== 'GET' && mayArriveTwice === true;
  const newest = token ? session?.newestFor(token) : null;
  if (failure.code === 'SESSION_INVALID') {
    if (newest || !token) onSessionInvalid?.();
    throw failure;
  }
  if (answer.status !== 401 || !token || !newest || path.startsWith('/auth/refresh')) throw failure;
  if (isRetry) {
    refusedAnyway.add(call);
    throw failure;
  }
  // The token was renewed while the call was under way.
  if (newest !== token) return apiRequest<Answer>(path, { ...options, token: newest });
  if (refusedAnyway.has(call) && !isHeldFor) throw failure;

  const outcome = await refreshOnce();
  if (outcome === 'unreachable') throw new ApiError(0, messages.unreachable);
  if (!session?.newestFor(token)) throw failure;
  if (outcome === 'refused') {
    onSessionInvalid?.();
    throw failure;
  }
  return apiRequest<Answer>(path, { ...options, token: outcome.token }, true);
}

/** One refresh at a time: calls that need a new token meanwhile wait for the same one. */
function refreshOnce(): Promise<RefreshOutcome> {
  if (refreshing) return refreshing;
  const run = refresh(session).finally(() => {
    if (refreshing === run) refreshing = null;
  });
  refreshing = run;
  return run;
}

/** How long a call waits for the phone's credential store, which may hang. An alarm may be waiting. */
const STORE_MS = 5000;

async function refresh(owner: RefreshHandlers | null): Promise<RefreshOutcome> {
  const refreshToken = owner
    ? await withTimeLimit(STORE_MS, () => owner.readRefreshToken()).catch(() => undefined)
    : null;
  if (refreshToken === undefined) return 'unreachable';
  if (!refreshToken) return 'refused';

  const tokens = await renewTokens(refreshToken);
  if (typeof tokens === 'string') return tokens;
  // Tokens that could not be stored still work until the app is closed.
  if (owner && owner === session) {
    await withTimeLimit(STORE_MS, () => owner.onTokensRefreshed(tokens)).catch(ignoreFailure);
  }
  return { token: tokens.accessToken };
}

/** Asks for new tokens, and does nothing with them. */
export async function renewTokens(refreshToken: string): Promise<RefreshAnswer | 'refused' | 'unreachable'> {
  const answer = await fetchWithTimeout(`${API_BASE_URL}/auth/refresh`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ refreshToken, ...(deviceId && { deviceId }) }),
  }).catch(() => null);
  // A limit on calls says nothing of the session.
  if (!answer || [408, 429].includes(answer.status)) return 'unreachable';

  const tokens = answer.ok ? (parseJson(answer.text) as RefreshAnswer | null) : null;
  if (typeof tokens?.accessToken === 'string') return tokens;
  const isOver = answer.ok ? !isUnreadable(answer.text) : answerError(answer.status, answer.text).isRefusal;
  return isOver ? 'refused' : 'unreachable';
}

/** A multipart upload of sign-up, before there is a session. */
export async function apiUpload<Answer>(
  path: string,
  form: FormData,
  onProgress?: (fraction: number) => void,
): Promise<Answer> {
  const answer = await uploadWithProgress(API_BASE_URL + path, { method: 'POST', body: form }, onProgress).catch(
    (error) => {
      throw new ApiError(0, isTimeout(error) ? messages.uploadStopped : messages.unreachable);
    },
  );
  if (answer.status < 200 || answer.status > 299) throw answerError(answer.status, answer.text);
  if (isUnreadable(answer.text)) throw new ApiError(0, messages.unreachable);
  return parseJson(answer.text) as Answer;
}
