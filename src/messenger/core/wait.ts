import { isAppActive, onAppActive } from '#/platform/appState';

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
