import { parseJson } from '#/api/http';
import { onSessionLeft } from '#/api/sessionLeft';
import { ignoreFailure } from '#/base/inBackground';
import { createStore } from '#/base/store';
import { storage } from '#/platform/storage';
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
    /** Puts a search at the head, in place of an earlier one for the same. */
    async add(entry: SearchHistoryEntry) {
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
});
