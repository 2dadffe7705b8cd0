import { fetchUncached, headersFor } from '#/platform/fetch';
import { noteAnswerDate } from './backEndClock';

/** The error of a failed call, with a message that screens can show. */
export class ApiError extends Error {
  override name = 'ApiError';

  constructor(
    /** The HTTP status; 0 when no answer came. */
    readonly status: number,
    message: string,
    readonly details?: unknown,
    readonly code?: string,
    /** The back end itself has answered, and no gateway in front of it. */
    readonly isFromBackEnd = false,
  ) {
    super(message);
  }

  /** The call may have gone out twice, and this be the second copy's answer: the first may have done what was asked for. */
  maybeSentTwice = false;

  /** The answer was a 4xx, perhaps a gateway's: what the call asked for was not done. */
  get isClientError(): boolean {
    return this.status >= 400 && this.status <= 499;
  }

  /**
   * The back end itself has said no. What cannot be taken back needs this, such as signing out, closing an alarm or
   * erasing: a gateway answers 403 and 404 as well.
   */
  get isRefusal(): boolean {
    return this.isFromBackEnd && this.isClientError;
  }
}

/** For an answer without what the app cannot do without. */
export const unreadable = () => new ApiError(0, messages.wentWrong);

/** Whether the back end itself has refused a call with one of these statuses. */
export const isRefusal = (error: unknown, ...statuses: number[]): boolean =>
  error instanceof ApiError && error.isRefusal && statuses.includes(error.status);

/** What a screen shows when a call has failed. */
export const messageOf = (error: unknown): string => (error instanceof ApiError ? error.message : messages.wentWrong);

interface ErrorRecord {
  message?: string | null;
  code?: string | null;
  details?: unknown;
}

/** The back ends' error record in an answer's body. Those of gateways have a number as their code, or another form. */
function errorRecordOf(body: unknown): ErrorRecord | null {
  const record = (body as { error?: ErrorRecord | null } | null)?.error;
  const texts = [record?.message, record?.code].filter((text) => text != null);
  return record && texts.some(Boolean) && texts.every((text) => typeof text === 'string') ? record : null;
}

export const DEFAULT_TIMEOUT_MS = 15000;
export const FAST_FIRST_ATTEMPT_MS = 6000;
export const UPLOAD_STALL_MS = 30000;
export const UPLOAD_MAX_MS = 180000;

export const messages = {
  timedOut: 'The server took too long to respond. Check your connection and try again.',
  unreachable: 'Could not reach the server. Check your connection and try again.',
  uploadStopped: 'The upload stopped before it finished. Check your connection and try again.',
  wentWrong: 'Something went wrong. Please try again.',
};

/** A whole answer: by the time a caller has it, the body has arrived too. */
interface HttpAnswer {
  status: number;
  ok: boolean;
  text: string;
}

export interface HttpRequest {
  method?: string;
  headers?: Record<string, string>;
  body?: string | FormData | Uint8Array<ArrayBuffer>;
  /** The phone's HTTP client may send it again by itself, as it may with every GET. */
  mayArriveTwice?: boolean;
  /** Calls it off: it then ends as one that has had no answer, and is not sent again. */
  until?: AbortSignal;
}

/**
 * One HTTP request with a time limit for each attempt, body included. Only an attempt without a whole answer is
 * followed by another; the last failure is the caller's.
 */
export async function fetchWithTimeout(
  url: string,
  request: HttpRequest = {},
  attemptMs = DEFAULT_TIMEOUT_MS,
  extraAttempts = 0,
  firstAttemptMs = attemptMs,
): Promise<HttpAnswer> {
  for (let attempt = 0; ; attempt += 1) {
    try {
      return await sendOnce(url, request, attempt === 0 ? firstAttemptMs : attemptMs);
    } catch (error) {
      if (attempt >= extraAttempts || request.until?.aborted) throw error;
    }
  }
}

const sendOnce = (url: string, { until, ...request }: HttpRequest, limitMs: number): Promise<HttpAnswer> =>
  withTimeLimit(limitMs, (signal) => readWhole(url, { ...request, limitMs }, signal), until);

/** Ends `work` after `limitMs`, or when `until` says so, with an error that `isTimeout` knows. */
export async function withTimeLimit<Result>(
  limitMs: number,
  work: (signal: AbortSignal) => Promise<Result>,
  until?: AbortSignal,
): Promise<Result> {
  if (until?.aborted) throw timeoutError('called off');
  const abort = new AbortController();
  let timer: ReturnType<typeof setTimeout> | undefined;
  // The race ends the wait even where the platform ignores the abort.
  const limit = new Promise<never>((_, reject) => {
    const end = () => {
      abort.abort();
      reject(timeoutError('request timed out'));
    };
    timer = setTimeout(end, limitMs);
    until?.addEventListener('abort', end);
  });
  try {
    return await Promise.race([work(abort.signal), limit]);
  } finally {
    clearTimeout(timer);
  }
}

async function readWhole(
  url: string,
  request: HttpRequest & { limitMs: number },
  signal: AbortSignal,
): Promise<HttpAnswer> {
  const askedAt = Date.now();
  const response = await fetchUncached(url, { ...request, signal });
  noteAnswerDate(response.headers.get('date'), askedAt, Date.now());
  return { status: response.status, ok: response.status >= 200 && response.status <= 299, text: await response.text() };
}

function timeoutError(message: string): Error {
  const error = new Error(message);
  error.name = 'AbortError';
  return error;
}

/** True for what a timed-out attempt or a stopped upload rejects with. */
export const isTimeout = (error: unknown): boolean => error instanceof Error && error.name === 'AbortError';

/** The JSON value of a body; an empty or unreadable one is null. */
export function parseJson(text: string): unknown {
  try {
    return text ? JSON.parse(text) : null;
  } catch {
    return null;
  }
}

/** True for half a record, and for a web page, which is no answer of a back end. */
export const isUnreadable = (text: string): boolean => /^\s*[<{[]/.test(text) && parseJson(text) === null;

export function networkError(error: unknown): ApiError {
  return new ApiError(0, isTimeout(error) ? messages.timedOut : messages.unreachable);
}

/** The error that an answer without success stands for, with a message that a person can read. */
export function answerError(status: number, text: string): ApiError {
  const record = errorRecordOf(parseJson(text));
  return new ApiError(
    status,
    record?.message || `Request failed (${status})`,
    record?.details,
    record?.code ?? undefined,
    // A gateway does not know sessions: a 401 is the back end's, whatever its form.
    record !== null || (status === 401 && !isUnreadable(text)),
  );
}

interface UploadRequest {
  method: string;
  headers?: Record<string, string>;
  body: FormData | Uint8Array<ArrayBuffer>;
  withCredentials?: boolean;
}

/** An upload that reports its progress. It stops when nothing moves for `stallMs`, or after `maxMs`. */
export function uploadWithProgress(
  url: string,
  request: UploadRequest,
  onProgress?: (fraction: number) => void,
  stallMs = UPLOAD_STALL_MS,
  maxMs = UPLOAD_MAX_MS,
): Promise<{ status: number; text: string }> {
  return new Promise((resolve, reject) => {
    const upload = new XMLHttpRequest();
    let stall: ReturnType<typeof setTimeout> | undefined;

    const settle = (outcome: () => void) => {
      clearTimeout(stall);
      clearTimeout(overall);
      upload.onload = upload.onerror = upload.ontimeout = upload.onreadystatechange = null;
      if (upload.upload) upload.upload.onprogress = null;
      outcome();
    };
    const stop = () =>
      settle(() => {
        reject(timeoutError('upload timed out'));
        upload.abort();
      });
    const moved = () => {
      clearTimeout(stall);
      stall = setTimeout(stop, stallMs);
    };
    const overall = setTimeout(stop, maxMs);

    upload.open(request.method, url);
    for (const [name, value] of Object.entries({ ...request.headers, ...headersFor(request) }))
      upload.setRequestHeader(name, value);
    upload.withCredentials = request.withCredentials === true;
    upload.upload.onprogress = ({ lengthComputable, loaded, total }) => {
      moved();
      if (lengthComputable && total > 0) onProgress?.(Math.min(1, loaded / total));
    };
    upload.onreadystatechange = moved;
    upload.onload = () => settle(() => resolve({ status: upload.status, text: upload.responseText || '' }));
    upload.onerror = () => settle(() => reject(new Error('network error')));
    upload.ontimeout = stop;
    moved();
    upload.send(request.body);
  });
}
