import { createStore } from '#/base/store';
import type { TouchWatcher } from '#/platform/touch.types';

/** What the tab bar does with the fingers on it, while there is one: holding it raises the alarm. */
const bar = createStore<TouchWatcher | null>(null);

/** Lets an alert that covers the tab bar pass on the touches in its place. Returns what ends that. */
export function offerBarTouches(watcher: TouchWatcher): () => void {
  bar.set(watcher);
  return () => {
    if (bar.get() === watcher) bar.set(null);
  };
}

/** For what lies over the bar; `isInPlace` tells whether a finger came down where the bar is. */
export const touchesForBar = (isInPlace: (y: number) => boolean): TouchWatcher => ({
  onDown: (touch) => {
    if (isInPlace(touch.y)) bar.get()?.onDown(touch);
  },
  onMove: (touch) => bar.get()?.onMove(touch),
  onUp: (touch) => bar.get()?.onUp(touch),
});
