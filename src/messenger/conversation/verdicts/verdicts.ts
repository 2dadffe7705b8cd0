import { type LookupVerdict, lookupBatch } from '#/caveo/lookup';

export const VERDICT_BATCH_SIZE = 50;
export const VERDICT_DEBOUNCE_MS = 80;
export const VERDICT_TTL_MS = 10 * 60 * 1000;
export const VERDICT_ERROR_TTL_MS = 60 * 1000;

export type VerdictEntry =
  { status: 'pending' } | { status: 'done'; verdict: LookupVerdict; at: number } | { status: 'error'; at: number };

interface Options {
  appKey(): string | undefined;
  lookup?: typeof lookupBatch;
  now?: () => number;
}

/**
 * What the client reports say of the phone numbers in one conversation. Numbers that are asked for together go out
 * together. A failed lookup shows nothing: "No reports" would be false.
 */
export function createVerdicts({ appKey, lookup = lookupBatch, now = Date.now }: Options) {
  const entries = new Map<string, VerdictEntry>();
  const listeners = new Set<() => void>();
  const queue = new Set<string>();
  let timer: ReturnType<typeof setTimeout> | undefined;

  const tell = () => {
    for (const listener of [...listeners]) listener();
  };

  function isFresh(entry: VerdictEntry | undefined, time: number): boolean {
    if (!entry) return false;
    if (entry.status === 'pending') return true;
    return time - entry.at < (entry.status === 'done' ? VERDICT_TTL_MS : VERDICT_ERROR_TTL_MS);
  }

  /** A warning stays until there is a newer answer, however long that takes. */
  function replace(number: string, entry: VerdictEntry) {
    const known = entries.get(number);
    if (entry.status === 'done' || known?.status !== 'done' || !known.verdict.flagged) entries.set(number, entry);
  }

  async function ask(key: string, numbers: readonly string[]) {
    const verdicts = await lookup(key, numbers).catch(() => new Map<string, LookupVerdict>());
    const at = now();
    for (const number of numbers) {
      const verdict = verdicts.get(number);
      replace(number, verdict ? { status: 'done', verdict, at } : { status: 'error', at });
    }
    tell();
  }

  function send() {
    timer = undefined;
    const numbers = [...queue];
    queue.clear();
    const key = appKey();
    if (!key) {
      for (const number of numbers) replace(number, { status: 'error', at: now() });
      return tell();
    }
    for (let at = 0; at < numbers.length; at += VERDICT_BATCH_SIZE) {
      void ask(key, numbers.slice(at, at + VERDICT_BATCH_SIZE));
    }
  }

  function request(numbers: readonly string[]) {
    const time = now();
    const wanted = numbers.filter((number) => !isFresh(entries.get(number), time));
    if (wanted.length === 0) return;
    for (const number of wanted) {
      replace(number, { status: 'pending' });
      queue.add(number);
    }
    timer ??= setTimeout(send, VERDICT_DEBOUNCE_MS);
    tell();
  }

  return {
    get: (number: string) => entries.get(number),
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    request,
    /** Asks again about every number whose answer is out of date: the app may have been away for a night. */
    renew: () => request([...entries.keys()]),
    close() {
      clearTimeout(timer);
      listeners.clear();
    },
  };
}

export type Verdicts = ReturnType<typeof createVerdicts>;
