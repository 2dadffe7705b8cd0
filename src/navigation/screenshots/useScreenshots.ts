import { useEffect, useSyncExternalStore } from 'react';
import { secureScreen } from '#/platform/native/secureScreen';
import type { RouteName } from '../pages';
import { followScreenshotAccess, getMyScreenshotApps, onMyScreenshotApps } from './allowances';
import { lapseDelay, screenshotAllowedFor } from './rules';

/** Follows the allowances of the account that is signed in; runs for the whole life of the app. */
export function useAppScreenshotAccess(token: string | null) {
  useEffect(() => followScreenshotAccess(token), [token]);
}

/** Lifts the protection while an allowance runs for the page, or the messenger, that is in front. */
export function useScreenshotAllowance(route: RouteName | null | undefined, overlayVisible: boolean) {
  const allowances = useSyncExternalStore(onMyScreenshotApps, getMyScreenshotApps);

  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const decide = () => {
      const allowance = screenshotAllowedFor(route, overlayVisible, allowances);
      secureScreen.setScreenshotsAllowed?.(allowance !== null);
      if (allowance && allowance !== 'always') timer = setTimeout(decide, lapseDelay(allowance.until));
    };
    decide();
    return () => clearTimeout(timer);
  }, [route, overlayVisible, allowances]);
}
