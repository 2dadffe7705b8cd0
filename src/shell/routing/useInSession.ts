import { useEffect, useEffectEvent } from 'react';
import { useAuth } from '#/api/AuthProvider';

/** What launched the app is followed once, even if the root is drawn anew or another user signs in. */
const followed = new Set<string>();

interface Ways {
  /** Follows what launched the app. */
  atLaunch(): void;
  /** Follows what comes while it runs; returns what ends that. */
  whileRunning(): (() => void)[];
}

/** Takes what comes from outside for as long as a user is signed in. */
export function useInSession(subject: string, { atLaunch, whileRunning }: Ways) {
  const hasSession = useAuth().token !== null;
  const begin = useEffectEvent(() => {
    if (!followed.has(subject)) {
      followed.add(subject);
      atLaunch();
    }
    return whileRunning();
  });
  useEffect(() => {
    if (!hasSession) return;
    const stops = begin();
    return () => {
      for (const stop of stops) stop();
    };
  }, [hasSession]);
}
