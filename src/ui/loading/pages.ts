import { createStore } from '#/base/store';

/** A piece of a long list, and what to ask for the next one with; null after the last. */
export interface Page<Item, Next> {
  items: readonly Item[];
  next: Next | null;
}

type LoadPage<Item, Next> = (next: Next | null, count: number) => Promise<Page<Item, Next>>;

export interface Pages<Item> {
  /** Undefined until the first page has arrived. */
  items: readonly Item[] | undefined;
  hasMore: boolean;
  /** Why the newest load, of the first or of a further page, has failed. */
  error: Error | null;
  isLoading: boolean;
  isLoadingMore: boolean;
}

/**
 * A list that grows page by page. A further page joins only the list that it was asked for, never one that was loaded
 * anew meanwhile, and no item is listed twice: what was added at the top moves the others on by one.
 */
export function createPages<Item extends { id: string }, Next>() {
  const nothing: Pages<Item> = {
    items: undefined,
    hasMore: false,
    error: null,
    isLoading: false,
    isLoadingMore: false,
  };
  const { get, set, patch, subscribe } = createStore(nothing);
  let next: Next | null = null;
  let failed: 'first' | 'further' | null = null;
  /** The newest load of the first page; everything that was asked for before it is dropped. */
  let turn = 0;

  async function reload(load: LoadPage<Item, Next>) {
    turn += 1;
    const mine = turn;
    patch({ isLoading: true, isLoadingMore: false });
    try {
      const page = await load(null, 0);
      if (mine !== turn) return;
      next = page.next;
      failed = null;
      set({ ...nothing, items: page.items, hasMore: next !== null });
    } catch (error) {
      if (mine !== turn) return;
      failed = 'first';
      patch({ error: error as Error, isLoading: false });
    }
  }

  async function loadMore(load: LoadPage<Item, Next>) {
    const { items, hasMore, isLoading, isLoadingMore } = get();
    if (!items || !hasMore || isLoading || isLoadingMore) return;
    const mine = turn;
    patch({ isLoadingMore: true, error: null });
    try {
      const page = await load(next, items.length);
      if (mine !== turn) return;
      next = page.next;
      failed = null;
      const known = get().items ?? [];
      const ids = new Set(known.map(({ id }) => id));
      const added = page.items.filter(({ id }) => !ids.has(id));
      patch({ items: [...known, ...added], hasMore: next !== null, isLoadingMore: false });
    } catch (error) {
      if (mine !== turn) return;
      failed = 'further';
      patch({ error: error as Error, isLoadingMore: false });
    }
  }

  return {
    get,
    subscribe,
    reload,
    loadMore,
    /** Loads again what has failed. */
    tryAgain: (load: LoadPage<Item, Next>) => (failed === 'further' ? loadMore(load) : reload(load)),
    /** Shows at once what an action has changed. A first page that is still under way is older, and asked for again. */
    change(update: (items: readonly Item[]) => readonly Item[], load: LoadPage<Item, Next>) {
      const { items, isLoading } = get();
      if (items) patch({ items: update(items) });
      if (isLoading) void reload(load);
    },
    clear() {
      turn += 1;
      next = null;
      failed = null;
      set(nothing);
    },
  };
}
