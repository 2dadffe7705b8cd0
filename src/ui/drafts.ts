import { useSyncExternalStore } from 'react';
import { onSessionLeft } from '#/api/sessionLeft';
import { createStore } from '#/base/store';

/**
 * What somebody has typed and not sent yet. The lock, or a change of tabs, takes the page away; the draft is there when
 * it opens again. Drafts live in memory alone and end with the session.
 */
const drafts = createStore<ReadonlyMap<string, unknown>>(new Map());

onSessionLeft(() => drafts.set(new Map()));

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
