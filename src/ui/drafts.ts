import { useSyncExternalStore } from 'react';
import { onSessionLeft } from '#/api/sessionLeft';
import { inBackground } from '#/base/inBackground';
import { createStore } from '#/base/store';
import { isAppActive, onAppActive } from '#/platform/appState';
import { storage } from '#/platform/storage';

/**
 * What somebody has typed and not sent yet. The lock, or a change of tabs, takes the page away; the draft is there when
 * it opens again. Drafts end with the session.
 */
const drafts = createStore<ReadonlyMap<string, unknown>>(new Map());

onSessionLeft(() => drafts.set(new Map()));

const KEPT_KEY = 'kestrava_drafts';
/** Reports, shouts, stories and what is written into a listing. */
const LONG_TEXTS = ['caveo.', 'shout.', 'ovelo.', 'escorts.edits.'];

/** While a text is being sent it is not kept: it may have arrived. `useSending` notes that beside the text. */
function isWorthKeeping(key: string): boolean {
  if (key.endsWith('.sending') || !LONG_TEXTS.some((beginning) => key.startsWith(beginning))) return false;
  const sending = drafts.get().get(`${key}.sending`) as { outcome?: unknown } | undefined;
  return !sending || sending.outcome !== undefined;
}

let isRead = false;

/** Fails where the store does not open, as when a push starts the script: what it holds must stay then. */
async function read() {
  const text = await storage.get(KEPT_KEY);
  if (isRead) return;
  isRead = true;
  if (text) drafts.set(new Map([...JSON.parse(text), ...drafts.get()]));
}

/**
 * Long texts are stored for as long as the app is away: a phone with little memory ends it when she looks something up in
 * another one. Without their photos, each of which is a text of megabytes.
 */
async function keep() {
  if (!isRead) await read();
  const texts = isAppActive() ? [] : [...drafts.get()].filter(([key]) => isWorthKeeping(key));
  if (texts.length === 0) return storage.remove(KEPT_KEY);
  await storage.set(
    KEPT_KEY,
    JSON.stringify(texts, (name, value) => (name === 'photos' ? [] : value)),
  );
}

inBackground(keep());
onAppActive(() => inBackground(keep()));
drafts.subscribe(() => {
  if (!isAppActive()) inBackground(keep());
});

export function setDraft(key: string, value: unknown): void {
  const next = new Map(drafts.get());
  if (value === undefined) next.delete(key);
  else next.set(key, value);
  drafts.set(next);
}

/** For a text that was sent, or discarded on purpose. */
const clearDraft = (key: string): void => setDraft(key, undefined);

/** Forgets every draft whose key begins like this. */
export const clearDrafts = (beginning: string): void =>
  drafts.set(new Map([...drafts.get()].filter(([key]) => !key.startsWith(beginning))));

/**
 * Like `useState` for what is typed into a page; `key` names the page, and what it is about where there can be several.
 */
export function useDraft<Value>(key: string, initial: Value) {
  const all = useSyncExternalStore(drafts.subscribe, drafts.get);
  const valueIn = (texts: ReadonlyMap<string, unknown>) => (texts.has(key) ? (texts.get(key) as Value) : initial);
  return {
    value: valueIn(all),
    hasDraft: all.has(key),
    /** What it holds at this moment, also long after the last drawing. */
    get: () => valueIn(drafts.get()),
    set: (next: Value) => setDraft(key, next),
    /** Changes that follow one another before the next drawing build on each other. */
    update: (change: (current: Value) => Value) => setDraft(key, change(valueIn(drafts.get()))),
    /** Changes some members and keeps the others. */
    patch: (changes: Partial<Value>) => setDraft(key, { ...valueIn(drafts.get()), ...changes }),
    clear: () => clearDraft(key),
    /** Clears what has been sent. Something typed since, perhaps by the next user, stays. */
    clearSent(sent: Value) {
      if (drafts.get().get(key) === sent) clearDraft(key);
    },
  };
}
