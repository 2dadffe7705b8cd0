import { createStore } from '#/base/store';
import { prolongTap } from '#/platform/touch';
import { errorMessage } from './errors';
import type { Message } from './rules';

interface Form {
  /** A call that a button has started runs. */
  busy: boolean;
  message: Message | null;
}

/** The one record that all pages of a form share. */
export function createFormState<State extends Form>(start: State) {
  const { get, patch: set, subscribe } = createStore(start);
  const setForm = (changes: Partial<Form>) => set(changes as Partial<State>);

  return {
    get,
    set,
    subscribe,
    /** What a button starts: one thing at a time, and a failure is told on the page. */
    async run(
      work: () => Promise<void>,
      explain: (error: unknown) => Message | null | Promise<Message> = (error) => ({ text: errorMessage(error) }),
    ) {
      if (get().busy) return;
      setForm({ busy: true, message: null });
      try {
        await work();
      } catch (error) {
        setForm({ message: await explain(error) });
      }
      prolongTap();
      setForm({ busy: false });
    },
  };
}
