import { wait } from '#/base/wait';
import { base64ToBytes, bytesToUtf8 } from '#/platform/crypto';
import {
  type ApiError,
  DEFAULT_TIMEOUT_MS,
  fetchWithTimeout,
  type HttpRequest,
  isUnreadable,
  parseJson,
  uploadWithProgress,
} from './http';
import { handoffToken } from './launcher';

/** A session is used until this long before its end. */
const MARGIN_MS = 60000;

/** What differs between the back ends of the sub-apps. */
interface HandoffBackEnd {
  /** Its name in calls of the main back end. */
  targetApp: string;
  /** Its name in messages to the user. */
  name: string;
  baseUrl: string;
  handoffPath: string;
  handoffBody(handoffToken: string): object;
  /** Reads the answer to a hand-off. Without a text for a token the sign-in has failed. */
  readSession(answer: Record<string, unknown>): { token: unknown; expiresAtMs: number };
  /** The pause before a second attempt. */
  pauseMs: number;
  /** The error of a call that this client ends itself. */
  failure(status: number, message: string, code?: string): ApiError;
  /** The error that an answer without success stands for. */
  errorOf(status: number, text: string): ApiError;
}

interface HandoffAnswer {
  status: number;
  text: string;
  /** The same call was sent before, and may have arrived. */
  maybeSentTwice?: true;
}

interface HandoffSession {
  userId: string;
  token: string;
  expiresAtMs: number;
}

export interface HandoffRequest {
  /** The main access token. It never leaves for the sub-app's back end. */
  token: string | null;
  method?: string;
  /** Any JSON value, or a multipart form. */
  body?: unknown;
}

/** The id of the user whose main access token this is, or null. Its signature is not checked here. */
export function userIdFromToken(token: string | null | undefined): string | null {
  try {
    const claims = (token?.split('.')[1] ?? '')
      .replaceAll('-', '+')
      .replaceAll('_', '/')
      .replace(/[^\w+/]/g, '');
    const { sub } = JSON.parse(bytesToUtf8(base64ToBytes(claims.padEnd(Math.ceil(claims.length / 4) * 4, '='))));
    return typeof sub === 'string' ? sub : null;
  } catch {
    return null;
  }
}

/** A client of a sub-app's back end: a hand-off token goes in, a session comes out and is kept for its user. */
export function createHandoffClient(backEnd: HandoffBackEnd) {
  const { baseUrl, name, pauseMs, failure } = backEnd;
  let kept: HandoffSession | null = null;

  /** Tries once more when no answer came, or only a gateway's error. */
  async function send(path: string, request: HttpRequest): Promise<HandoffAnswer> {
    const first = await sendOnce(baseUrl + path, request).catch(() => null);
    if (first && first.status !== 502 && first.status !== 503) return first;
    if (pauseMs > 0) await wait(pauseMs);
    const second = await sendOnce(baseUrl + path, request).catch(() => null);
    if (!second) throw failure(0, `Could not reach ${name}. Check your connection and try again.`);
    return { ...second, maybeSentTwice: true };
  }

  async function mint(accessToken: string, userId: string): Promise<string> {
    const { token: handoff } = await handoffToken(accessToken, backEnd.targetApp);
    const answer = await send(backEnd.handoffPath, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(backEnd.handoffBody(handoff)),
    });
    const fresh = isOk(answer) && backEnd.readSession((parseJson(answer.text) ?? {}) as Record<string, unknown>);
    if (!fresh || typeof fresh.token !== 'string' || !fresh.token) {
      throw failure(answer.status, `Could not sign in to ${name}. Pull down to retry.`);
    }
    kept = { userId, token: fresh.token, expiresAtMs: fresh.expiresAtMs };
    return fresh.token;
  }

  /** The session's token. `force` makes a new session whatever is kept. */
  async function getSession(accessToken: string | null, force = false): Promise<string> {
    const userId = userIdFromToken(accessToken);
    if (!accessToken || !userId) throw failure(401, 'Please sign in again.', 'SESSION_INVALID');
    const isUsable = kept?.userId === userId && Date.now() < kept.expiresAtMs - MARGIN_MS;
    return kept && isUsable && !force ? kept.token : mint(accessToken, userId);
  }

  /** Makes a call with the session, and once more with a new one when the session is refused. */
  async function withSession<Answer extends { status: number }>(
    accessToken: string | null,
    call: (session: string) => Promise<Answer>,
  ): Promise<Answer> {
    const answer = await call(await getSession(accessToken));
    return answer.status === 401 ? call(await getSession(accessToken, true)) : answer;
  }

  /** Resolves with the JSON answer or null. */
  async function request<Answer = null>(path: string, { token, method = 'GET', body }: HandoffRequest) {
    const isForm = body instanceof FormData;
    const answer = await withSession(token, (session) =>
      send(path, {
        method,
        headers: {
          Authorization: `Bearer ${session}`,
          ...(body !== undefined && !isForm && { 'Content-Type': 'application/json' }),
        },
        ...(body !== undefined && { body: isForm ? body : JSON.stringify(body) }),
      }),
    );
    if (isOk(answer)) return parseJson(answer.text) as Answer;
    const failed = backEnd.errorOf(answer.status, answer.text);
    failed.maybeSentTwice = answer.maybeSentTwice === true;
    throw failed;
  }

  return { getSession, withSession, request };
}

const isOk = ({ status }: { status: number }) => status >= 200 && status <= 299;

/** A form may carry photos: on a phone only XMLHttpRequest can send files, and an upload may take longer. */
async function sendOnce(url: string, request: HttpRequest): Promise<HandoffAnswer> {
  const { method = 'GET', headers, body } = request;
  const answer = await (body instanceof FormData
    ? uploadWithProgress(url, { method, headers, body }, undefined, DEFAULT_TIMEOUT_MS)
    : fetchWithTimeout(url, request));
  if (isOk(answer) && isUnreadable(answer.text)) throw new Error('no answer of the back end');
  return answer;
}
