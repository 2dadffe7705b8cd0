import { useEffect } from 'react';
import type { CheckinSession } from './client';

/** How long after the end the back end is asked whether it has seen it, too. */
const MARGIN_MS = 2000;
/** How often it is asked from then on, until the check-in is over for good. */
const LOOK_AGAIN_MS = 10_000;

/** Reloads the check-in when it runs out, to show its new state, and when the user can no longer end it. */
export function useExpiry(checkin: CheckinSession | null | undefined, reload: () => unknown) {
  useEffect(() => {
    if (!checkin) return;
    const left = Math.max(0, Date.parse(checkin.due_at) - Date.parse(checkin.now));
    let timer = setTimeout(look, checkin.state === 'running' ? left + MARGIN_MS : LOOK_AGAIN_MS);
    function look() {
      void reload();
      timer = setTimeout(look, LOOK_AGAIN_MS);
    }
    return () => clearTimeout(timer);
  }, [checkin, reload]);
}
