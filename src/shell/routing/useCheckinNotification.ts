import { useEffect } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { hideNudgeNotification, hideSessionNotification, showSessionNotification } from '#/api/checkinNotification';
import { ignoreFailure } from '#/base/inBackground';
import { routeRequests } from '#/navigation';
import { onAppActive } from '#/platform/appState';
import { push } from '#/platform/push';
import { getCurrentCheckin } from '#/safety';

/**
 * Brings the phone's check-in notification in line with the back end: it must not stay when the check-in has run out or was
 * ended on another phone. A nudge that still waits to open is then over, too.
 */
export function useCheckinNotification(isReachable: boolean) {
  const { token } = useAuth();
  useEffect(() => {
    if (!isReachable || !token) return;
    let isCurrent = true;
    const align = () =>
      getCurrentCheckin(token)
        .then((checkin) => {
          if (!isCurrent) return;
          if (checkin?.state === 'running') return showSessionNotification(checkin, token);
          hideSessionNotification();
          if (checkin) return;
          hideNudgeNotification();
          routeRequests.drop(({ route }) => route === 'Nudge');
        })
        .catch(ignoreFailure);
    void align();
    const stops = [
      onAppActive((active) => void (active && align())),
      push.onReceived(({ type }) => void (type === 'alarm_update' && align())),
    ];
    return () => {
      isCurrent = false;
      for (const stop of stops) stop();
    };
  }, [isReachable, token]);
}
