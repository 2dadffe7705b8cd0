import { createStore } from '#/base/store';

/** How one attempt to prove that a person is asking has ended: with a token, or with the reason why there is none. */
export interface TurnstileResult {
  token: string | null;
  reason: string | null;
}

const LIMIT_MS = 10_000;
const TOKEN_MAX = 4096;
const REASON_MAX = 32;

const failed = (reason: string): TurnstileResult => ({ token: null, reason });

/** What the verification page has to say. */
export function readAnswer(text: string): TurnstileResult {
  let answer: { token?: unknown; reason?: unknown } | null = null;
  try {
    answer = JSON.parse(text);
  } catch {
    // Not the page's own language.
  }
  const { token, reason } = answer ?? {};
  if (typeof token === 'string' && token.length > 0 && token.length <= TOKEN_MAX) return { token, reason: null };
  return failed(typeof reason === 'string' ? reason.slice(0, REASON_MAX) : 'bad_message');
}

/** Runs one attempt at a time, each with its own number and page. Messages from the pages of earlier attempts are ignored. */
export function createAttempts() {
  /** The number of the attempt whose page is wanted; 0 while there is none. */
  const { get, set, subscribe } = createStore(0);
  let count = 0;
  let limit: ReturnType<typeof setTimeout> | undefined;
  let end = (_: TurnstileResult) => {};

  function settle(number: number, result: TurnstileResult) {
    if (number === 0 || number !== get()) return;
    clearTimeout(limit);
    set(0);
    end(result);
  }

  const close = () => settle(get(), failed('no_answer'));

  return {
    get,
    subscribe,
    getResult(): Promise<TurnstileResult> {
      close();
      const number = ++count;
      limit = setTimeout(() => settle(number, failed('no_answer')), LIMIT_MS);
      return new Promise((resolve) => {
        end = resolve;
        set(number);
      });
    },
    hear: (number: number, text: string) => settle(number, readAnswer(text)),
    fail: (number: number) => settle(number, failed('page_error')),
    close,
  };
}
