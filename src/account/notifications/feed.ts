import { messageOf } from '#/api/http';
import * as api from '#/api/notifications';
import { type Change, settle } from '#/api/outcome';
import { withTexts } from '#/api/records';
import { inBackground } from '#/base/inBackground';
import { createStore } from '#/base/store';
import { withId } from '../parts/answers';

interface FeedState {
  /** Null until a first load has succeeded. */
  items: readonly api.FeedItem[] | null;
  /** Why the last load failed, or why rows that were put away are there again. */
  error: string | null;
}

type Calls = Pick<typeof api, 'getFeed' | 'markAllRead' | 'clearAll' | 'dismissItem'>;

/** The notifications of one visit to their page. */
export function createFeed(calls: Calls = api) {
  const { get, patch, subscribe } = createStore<FeedState>({ items: null, error: null });
  let lastLoad = 0;
  /** The last answer, with the rows that were put away since. */
  let known: readonly api.FeedItem[] | null = null;
  /** Ids of dismissed rows. The value is true once the back end has answered; a load begun earlier may still list them. */
  const putAway = new Map<string, boolean>();

  const show = () => patch({ items: known?.filter(({ id }) => !putAway.has(id)) ?? null });

  async function putAwayBy(ids: readonly string[], change: Change) {
    for (const id of ids) putAway.set(id, false);
    show();
    const outcome = await settle(change);
    if (outcome.end === 'done') {
      for (const id of ids) putAway.set(id, true);
      return;
    }
    // The back end still holds them.
    for (const id of ids) putAway.delete(id);
    show();
    patch({ error: outcome.error.message });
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
        known = items;
        patch({ error: null });
        show();
        inBackground(calls.markAllRead(token));
      } catch (error) {
        if (mine === lastLoad) patch({ error: messageOf(error) });
      }
    },

    dismiss: (token: string, id: string) => putAwayBy([id], calls.dismissItem(token, id)),

    async clear(token: string) {
      const ids = get().items?.map(({ id }) => id) ?? [];
      if (ids.length > 0) await putAwayBy(ids, calls.clearAll(token, ids));
    },
  };
}
