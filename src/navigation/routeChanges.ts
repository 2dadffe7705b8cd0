import { navigationRef } from './root';

const listeners = new Set<() => void>();

// The reference carries over to the next stack only those listeners that it had before the first: this one.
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
