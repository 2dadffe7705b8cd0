import { useEffect, useRef } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { inBackground } from '#/inBackground';
import { removeLeftovers, removeWebsiteData } from '#/platform/leftovers';

/** Removes temporary files at each start and sign-out, and without a session also what web sites have stored. */
export function useLeftovers(): void {
  const { isLoading, token } = useAuth();
  const isSignedIn = token !== null;
  const isStart = useRef(true);

  useEffect(() => {
    if (isLoading) return;
    inBackground(removeLeftovers(isSignedIn));
    if (!isSignedIn && isStart.current) removeWebsiteData();
    isStart.current = false;
  }, [isLoading, isSignedIn]);
}
