import { messageOf } from '#/api/http';
import * as api from '#/api/notifications';
import { withTexts } from '#/api/records';
import { ignoreFailure, inBackground } from '#/inBackground';
import { createStore } from '#/store';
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
  const { get, patch, set, subscribe } = createStore<FeedState>({ items: null, error: null });
  let lastLoad = 0;
  /** Ids of dismissed rows. The value is true once the back end has answered; a load begun earlier may still list them. */
  const putAway = new Map<string, boolean>();

  async function putAwayBy(ids: readonly string[], call: Promise<unknown>) {
    for (const id of ids) putAway.set(id, false);
    patch({ items: get().items?.filter(({ id }) => !putAway.has(id)) ?? null });
    // If the call fails, the next load shows the rows again.
    await call.catch(ignoreFailure);
    for (const id of ids) putAway.set(id, true);
  }

  return {
    get,
    subscribe,

    async load(token: string) {
      lastLoad += 1;
      const mine = lastLoad;
      const answered = [...putAway].flatMap(([id, isAnswered]) => (isAnswered ? id : []));
      try {
        const answer = await calls.getFeed(token);
        const items = withId<api.FeedItem>(answer?.items).map((item) => withTexts(item, 'title', 'body'));
        if (mine !== lastLoad) return;
        for (const id of answered) putAway.delete(id);
        set({ items: items.filter(({ id }) => !putAway.has(id)), error: null });
        inBackground(calls.markAllRead(token));
      } catch (error) {
        if (mine === lastLoad) patch({ error: messageOf(error) });
      }
    },

    dismiss: (token: string, id: string) => putAwayBy([id], calls.dismissItem(token, id)),

    async clear(token: string) {
      const ids = get().items?.map(({ id }) => id) ?? [];
      if (ids.length > 0) await putAwayBy(ids, calls.clearAll(token));
    },
  };
}
