import { isAppActive, onAppActive } from '#/platform/appState';
import { startCounting } from '#/platform/elapsed';

/**
 * Waits as long as the app is in front. A phone runs no timers in the background, and what waits there may never go on:
 * so a wait ends when the app is put away, and there is none while it is.
 */
export function waitInFront(ms: number): Promise<void> {
  return new Promise((resolve) => {
    const end = () => {
      clearTimeout(timer);
      stop();
      resolve();
    };
    const timer = setTimeout(end, ms);
    const stop = onAppActive(end);
    if (!isAppActive()) end();
  });
}

/** Longer work would keep touches and drawings waiting. */
const LONGEST_STRETCH_MS = 25;

/**
 * For long work in small steps: wait for the result before each of them. Works that run side by side take turns, and all
 * of them pause when they have kept the thread busy for too long.
 */
export function createPace(): () => Promise<void> {
  let last = Promise.resolve();
  let busyFor: (() => number) | undefined;

  function pauseWhenDue() {
    if (!busyFor) {
      busyFor = startCounting();
      // Runs as soon as the thread is free again.
      setTimeout(() => {
        busyFor = undefined;
      }, 0);
    }
    return busyFor() > LONGEST_STRETCH_MS ? waitInFront(0) : undefined;
  }

  return () => {
    last = last.then(pauseWhenDue);
    return last;
  };
}
