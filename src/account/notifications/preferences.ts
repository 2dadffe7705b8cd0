import { messageOf } from '#/api/http';
import * as api from '#/api/notifications';
import { settle } from '#/api/outcome';
import { withTexts } from '#/api/records';
import { createStore } from '#/base/store';

type Preferences = api.NotificationPreferences;
type Change = Partial<Preferences>;
type Calls = Pick<typeof api, 'getPreferences' | 'updatePreferences'>;

interface State {
  /** The back end's last record; null until a first load has succeeded. */
  record: Preferences | null;
  /** Changes that the back end has not answered yet, the oldest first. */
  changes: readonly Change[];
  /** Why the last load failed. */
  error: string | null;
}

/** The record with the unanswered changes laid over it: a refused change takes back only itself. */
export const shownPreferences = ({ record, changes }: State): Preferences | null =>
  record && withTexts(Object.assign({}, record, ...changes), 'quiet_start', 'quiet_end');

/** The notification preferences. Calls are sent one after the other, so the last answer is always the newest. */
export function createPreferences(calls: Calls = api) {
  const { get, patch, subscribe } = createStore<State>({ record: null, changes: [], error: null });
  let lastCall: Promise<unknown> = Promise.resolve();

  function inTurn(call: () => Promise<void>) {
    const mine = lastCall.then(call);
    lastCall = mine;
    return mine;
  }

  return {
    get,
    subscribe,

    load: (token: string) =>
      inTurn(async () => {
        patch({ error: null });
        try {
          const record = await calls.getPreferences(token);
          patch({ record });
        } catch (error) {
          patch({ error: messageOf(error) });
        }
      }),

    change(token: string, change: Change) {
      patch({ changes: [...get().changes, change] });
      return inTurn(async () => {
        const outcome = await settle(calls.updatePreferences(token, change));
        patch({
          record: outcome.end === 'done' ? outcome.answer : get().record,
          changes: get().changes.filter((other) => other !== change),
        });
      });
    },
  };
}
