import { useEffect, useEffectEvent } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { followLaunch } from './launch';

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
    followLaunch(subject, atLaunch);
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
