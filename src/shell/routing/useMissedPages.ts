import { useEffect, useEffectEvent } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { routeRequests } from '#/navigation';
import { onAppActive } from '#/platform/appState';
import { findMissed } from '#/safety';

/** Opens at each start and return what a push would open in front, if the user has not seen it. */
export function useMissedPages() {
  const { token } = useAuth();
  const hasSession = token !== null;
  const open = useEffectEvent(async () => {
    for (const page of token ? await findMissed(token) : []) routeRequests.ask(page);
  });
  useEffect(() => {
    if (!hasSession) return;
    void open();
    return onAppActive((isActive) => void (isActive && open()));
  }, [hasSession]);
}
