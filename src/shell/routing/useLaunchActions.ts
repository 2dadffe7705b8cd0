import { useEffect, useEffectEvent } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { routeRequests } from '#/navigation';
import { onAppActive } from '#/platform/appState';
import { push } from '#/platform/push';
import { takeLaunchAction } from './launchActions';

/**
 * A button of a notification brings the app to the front, with or without a gate in its way. The phone may report the press
 * only after that.
 */
export function useLaunchActions() {
  const { token, isLoading } = useAuth();
  const follow = useEffectEvent(async () => {
    const request = await takeLaunchAction(token !== null);
    if (request) routeRequests.ask({ ...request, asked: true });
  });
  useEffect(() => {
    if (isLoading) return;
    void follow();
    const stops = [onAppActive((active) => void (active && follow())), push.onOpened(() => void follow())];
    return () => {
      for (const stop of stops) stop();
    };
  }, [isLoading]);
}
