import { useEffect, useRef } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { hideNudgeNotification, hideSessionNotification } from '#/api/checkinNotification';
import { type Reach, routeRequests } from '#/navigation';
import { reopenFailedRaise } from '#/safety';
import { heard } from '../push/heard';
import { useCallsFromOutside } from './useCallsFromOutside';
import { useCheckinNotification } from './useCheckinNotification';
import { useLaunchActions } from './useLaunchActions';
import { useMessagesFromOutside } from './useMessagesFromOutside';
import { useRenewalReminder } from './useRenewalReminder';
import { useSafetyPushes } from './useSafetyPushes';
import { useSharedTexts } from './useSharedTexts';

/** Opens the pages that pushes, notification buttons, links, shared texts and calls lead to. */
export function useRoutingFromOutside(reach: Reach) {
  const { user } = useAuth();
  useEffect(() => routeRequests.setUser(user?.id), [user?.id]);
  useEffect(() => routeRequests.setReach(reach), [reach]);
  useEffect(() => {
    if (reach === 'signedIn') void reopenFailedRaise();
  }, [reach]);
  // Looks at what waits before the end of the session clears that.
  useSafetyPushes();
  useEndOfSession();
  useLaunchActions();
  useMessagesFromOutside();
  useRenewalReminder();
  useSharedTexts();
  useCallsFromOutside();
  useCheckinNotification(reach === 'signedIn');
}

/** Only a sign-out ends a session. A root that is drawn anew after a failure leaves the check-in's notification up. */
function useEndOfSession() {
  const hasSession = useAuth().token !== null;
  const hadSession = useRef(false);
  const hasEnded = useRef(false);
  useEffect(() => {
    if (hadSession.current && !hasSession) {
      hasEnded.current = true;
      hideSessionNotification();
      hideNudgeNotification();
      heard.endAll();
    }
    // Done again at the next sign-in: a late answer of the earlier session may have requested a page meanwhile.
    if (hasEnded.current) routeRequests.forget();
    if (hasSession) hasEnded.current = false;
    hadSession.current = hasSession;
  }, [hasSession]);
}
