import { useEffect, useId, useSyncExternalStore } from 'react';
import { createStore } from '#/base/store';

const waiting = createStore<readonly string[]>([]);

/** Whether a question that comes by itself may show: one at a time, in the order in which they came up. */
export function useTurn(isAsking: boolean): boolean {
  const id = useId();
  const first = useSyncExternalStore(waiting.subscribe, () => waiting.get()[0]);
  useEffect(() => {
    if (!isAsking) return;
    waiting.set([...waiting.get(), id]);
    return () => waiting.set(waiting.get().filter((other) => other !== id));
  }, [id, isAsking]);
  return isAsking && first === id;
}
