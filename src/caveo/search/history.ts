import { parseJson } from '#/api/http';
import { onSessionLeft } from '#/api/signOut';
import { ignoreFailure } from '#/base/inBackground';
import { createStore } from '#/base/store';
import { storage } from '#/platform/storage';
import { type filedFlags, isFlaggedSince } from '../filedFlags';
import { isSameSubject, type Subject } from '../subjects';
import type { IdentifierType } from '../vocabulary';

export const SEARCH_HISTORY_KEY = 'caveo_search_history';
export const SEARCH_HISTORY_MAX = 10;

export interface SearchHistoryEntry {
  type: IdentifierType;
  /** As it was typed. */
  value: string;
  outcome: 'flagged' | 'clear';
  reportCount: number;
}

/** Changes at each sign-out: a history that was opened before is no longer stored. */
let member = {};

/** How long an answer without a red flag counts. */
export const CLEAR_FOR_MS = 3600000;
/** When each search was asked that found nothing. It ends with the app: tomorrow somebody may have been flagged. */
let clearSince = new Map<string, number>();

const keyOf = ({ type, value }: SearchHistoryEntry) => `${type} ${value}`;

/** What may stand beside a search: a warning always, "Nothing reported" only while it is new and no flag has followed. */
export function verdictOf(
  entry: SearchHistoryEntry,
  now: number,
  flags: ReturnType<typeof filedFlags.get>,
): SearchHistoryEntry['outcome'] | null {
  if (entry.outcome === 'flagged') return 'flagged';
  const since = clearSince.get(keyOf(entry));
  return since !== undefined && now < since + CLEAR_FOR_MS && !isFlaggedSince(flags, entry, since) ? 'clear' : null;
}

/** The member's own searches, newest first. They are kept on this phone and sent nowhere. */
export function createSearchHistory() {
  const owner = member;
  const { get, set, subscribe } = createStore<readonly SearchHistoryEntry[]>([]);

  async function store() {
    if (owner === member) await storage.set(SEARCH_HISTORY_KEY, JSON.stringify(get())).catch(ignoreFailure);
  }

  const loaded = storage
    .get(SEARCH_HISTORY_KEY)
    .catch(() => null)
    .then((text) => {
      const stored = parseJson(text ?? '');
      if (!Array.isArray(stored)) return;
      set(stored.filter((entry) => typeof entry?.type === 'string' && typeof entry?.value === 'string'));
      if (get().length < stored.length) void store();
    });

  return {
    get,
    subscribe,
    /** When a client is searched anew, "Nothing reported" ends, however he was typed: the answer may not come, or differ. */
    ask(about: Subject) {
      for (const entry of get()) if (isSameSubject(entry, about)) clearSince.delete(keyOf(entry));
      set([...get()]);
    },
    /** Puts a search that was asked `at` this time at the head, in place of an earlier one for the same. */
    async add(entry: SearchHistoryEntry, at: number) {
      if (owner === member) clearSince.set(keyOf(entry), at);
      await loaded;
      const others = get().filter(({ type, value }) => type !== entry.type || value !== entry.value);
      set([entry, ...others].slice(0, SEARCH_HISTORY_MAX));
      await store();
    },
    clear() {
      set([]);
      void forgetHistory();
    },
  };
}

const forgetHistory = () => storage.remove(SEARCH_HISTORY_KEY).catch(ignoreFailure);

onSessionLeft(() => {
  member = {};
  clearSince = new Map();
});
