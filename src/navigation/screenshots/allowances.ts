import { appScreenshotAccess, type ScreenshotAllowance } from '#/api/launcher';
import { recordsIn } from '#/api/records';
import { createStore } from '#/base/store';
import { isAppActive, onAppActive } from '#/platform/appState';
import { secureScreen } from '#/platform/native/secureScreen';
import { lapseDelay } from './rules';

/** What the account may capture by sub-app. */
const allowances = createStore<readonly ScreenshotAllowance[]>([]);

export const getMyScreenshotApps = allowances.get;
export const setMyScreenshotApps = allowances.set;

export const onMyScreenshotApps = (listener: (allowances: readonly ScreenshotAllowance[]) => void) =>
  allowances.subscribe(() => listener(allowances.get()));

const allowEverywhere = (isAllowed: boolean) => secureScreen.setAppScreenshotsAllowed?.(isAllowed);

/**
 * The timer that ends the account's allowance. It keeps running after `followScreenshotAccess` has stopped: all it can
 * do is switch the protection on.
 */
let lapse: ReturnType<typeof setTimeout> | undefined;

function withdraw() {
  clearTimeout(lapse);
  allowEverywhere(false);
  setMyScreenshotApps([]);
}

/**
 * Asks what the account may capture and lifts the protection that far, for as long as the allowance runs and the app is
 * in front. Returns what stops it.
 */
export function followScreenshotAccess(token: string | null): () => void {
  /** The question whose answer still counts. */
  let question: object | null = null;

  async function ask() {
    const mine = {};
    question = mine;
    const access = token ? await appScreenshotAccess(token).catch(() => null) : null;
    if (question !== mine) return;
    if (!access) return withdraw();

    const { allowed, until, apps } = access;
    setMyScreenshotApps(recordsIn(apps));
    clearTimeout(lapse);
    const delay = until ? lapseDelay(until) : null;
    const isRunning = allowed === true && (delay === null || delay > 0);
    allowEverywhere(isRunning);
    if (isRunning && delay !== null) lapse = setTimeout(allowEverywhere, delay, false);
  }

  const follow = (isInFront: boolean) => {
    if (isInFront) return void ask();
    question = null;
    withdraw();
  };
  follow(isAppActive());
  const stopListening = onAppActive(follow);
  return () => {
    question = null;
    stopListening();
  };
}
