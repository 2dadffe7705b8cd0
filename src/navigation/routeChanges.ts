import { navigationRef } from './root';

const listeners = new Set<() => void>();

// `navigationRef` hands on to later stacks only the listeners that were added before the first stack: this one.
navigationRef.addListener('state', () => {
  for (const listener of listeners) listener();
});

/** Tells of every move in the main stack, also in the stacks that are built after a gate. */
export function onRouteChange(listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}
