import { useEffect } from 'react';
import type { CheckinSession } from './client';

/** How long after the end the back end is asked whether it has seen it, too. */
const MARGIN_MS = 2000;

/** Reloads the check-in when it expires, to show its new state. */
export function useExpiry(checkin: CheckinSession | null | undefined, reload: () => unknown) {
  useEffect(() => {
    if (checkin?.state !== 'running') return;
    const left = Math.max(0, Date.parse(checkin.due_at) - Date.parse(checkin.now));
    const timer = setTimeout(reload, left + MARGIN_MS);
    return () => clearTimeout(timer);
  }, [checkin, reload]);
}
