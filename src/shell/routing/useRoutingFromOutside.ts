import { useEffect, useRef } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { hideNudgeNotification, hideSessionNotification } from '#/api/checkinNotification';
import { routeRequests } from '#/navigation';
import { useCallsFromOutside } from './useCallsFromOutside';
import { useCheckinNotification } from './useCheckinNotification';
import { useLaunchActions } from './useLaunchActions';
import { useMessagesFromOutside } from './useMessagesFromOutside';
import { useMissedPages } from './useMissedPages';
import { useRenewalReminder } from './useRenewalReminder';
import { useSafetyPushes } from './useSafetyPushes';
import { useSharedTexts } from './useSharedTexts';

/** Opens what pushes, notification buttons, links, shared texts and calls lead to. `isOpen`: no gate is up. */
export function useRoutingFromOutside(isOpen: boolean) {
  const { user } = useAuth();
  useEffect(() => routeRequests.setUser(user?.id), [user?.id]);
  useSafetyPushes();
  useMissedPages();
  useEndOfSession();
  useLaunchActions();
  useMessagesFromOutside();
  useRenewalReminder();
  useSharedTexts();
  useCallsFromOutside();
  useCheckinNotification(isOpen);
}

/** Only a sign-out ends a session. A root that is drawn anew after a failure leaves the check-in's notification up. */
function useEndOfSession() {
  const hasSession = useAuth().token !== null;
  const hadSession = useRef(false);
  useEffect(() => {
    if (hadSession.current && !hasSession) {
      hideSessionNotification();
      hideNudgeNotification();
    }
    hadSession.current = hasSession;
  }, [hasSession]);
}
