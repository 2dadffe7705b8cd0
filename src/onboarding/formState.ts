import { errorMessage } from './errors';
import type { Message } from './rules';

interface Form {
  /** A call that a button has started runs. */
  busy: boolean;
  message: Message | null;
}

/** The one record that all pages of a form share. */
export function createFormState<State extends Form>(start: State) {
  let state = start;
  const listeners = new Set<() => void>();

  const set = (changes: Partial<State>) => {
    state = { ...state, ...changes };
    for (const listener of listeners) listener();
  };
  const setForm = (changes: Partial<Form>) => set(changes as Partial<State>);

  return {
    get: () => state,
    set,
    subscribe(listener: () => void) {
      listeners.add(listener);
      return () => {
        listeners.delete(listener);
      };
    },
    /** What a button starts: one thing at a time, and a failure is told on the page. */
    async run(
      work: () => Promise<void>,
      explain: (error: unknown) => Message | null | Promise<Message> = (error) => ({ text: errorMessage(error) }),
    ) {
      if (state.busy) return;
      setForm({ busy: true, message: null });
      try {
        await work();
      } catch (error) {
        setForm({ message: await explain(error) });
      }
      setForm({ busy: false });
    },
  };
}
