import { messageOf } from '#/api/http';
import * as api from '#/api/notifications';
import { withTexts } from '#/api/records';
import { inBackground } from '#/base/inBackground';
import { createStore } from '#/base/store';
import { withId } from '../parts/answers';

interface FeedState {
  /** Null until a first load has succeeded. */
  items: readonly api.FeedItem[] | null;
  /** Why the last load failed. */
  error: string | null;
}

type Calls = Pick<typeof api, 'getFeed' | 'markAllRead' | 'clearAll' | 'dismissItem'>;

/** The notifications of one visit to their page. */
export function createFeed(calls: Calls = api) {
  const { get, patch, subscribe } = createStore<FeedState>({ items: null, error: null });
  /** Ids of rows that were put away. A later load may still list them: it can overtake the call that clears them. */
  const putAway = new Set<string>();
  let lastLoad = 0;

  const without = (items: readonly api.FeedItem[]) => items.filter(({ id }) => !putAway.has(id));

  return {
    get,
    subscribe,

    async load(token: string) {
      lastLoad += 1;
      const mine = lastLoad;
      try {
        const answer = await calls.getFeed(token);
        const items = withId<api.FeedItem>(answer.items).map((item) => withTexts(item, 'title', 'body'));
        if (mine !== lastLoad) return;
        patch({ items: without(items), error: null });
        inBackground(calls.markAllRead(token));
      } catch (error) {
        if (mine === lastLoad) patch({ error: messageOf(error) });
      }
    },

    dismiss(token: string, id: string) {
      putAway.add(id);
      patch({ items: without(get().items ?? []) });
      inBackground(calls.dismissItem(token, id));
    },

    clear(token: string) {
      for (const { id } of get().items ?? []) putAway.add(id);
      patch({ items: [] });
      inBackground(calls.clearAll(token));
    },
  };
}
