import { useSyncExternalStore } from 'react';
import { type Gate, useWelcomeCodes } from '#/gates';
import { order, pageFacts, type RouteName, useMessagesTile } from '#/navigation';
import { useReadingView } from '#/ui/frame';
import { useAppLock } from '#/ui/lock';
import { useSteadyUnderFinger } from './useSteadyUnderFinger';

/** What is in sight beside the page of the stack, or over it. */
export function useAroundStack(route: RouteName | undefined, gate: Gate | null) {
  const messenger = useMessagesTile();
  const welcomeCodes = useWelcomeCodes();
  const { readingOverlayOpen } = useReadingView();
  const { manualPinSetupRequested: isPinShown } = useAppLock();
  const inSight = useSyncExternalStore(order.subscribe, () => order.get().inSight);
  const facts = route && pageFacts(route);

  const welcomeKey = facts?.welcome;
  const isWelcomeUp = welcomeKey !== undefined && welcomeCodes.hydrated && !welcomeCodes.isAccepted(welcomeKey);
  const tab = messenger.visible ? 'messages' : facts?.tab;
  // The bar stays when the session ends, as long as its page is open: a hold then leads to the emergency number.
  const hasBar = !isWelcomeUp && (messenger.visible ? messenger.hasBar : tab !== undefined && !readingOverlayOpen);

  // A hold is finished first: the messenger would take away what the finger rests on.
  const isMessengerShown = useSteadyUnderFinger(messenger.visible) && gate === null;
  return {
    isMessengerShown,
    activeTab: useSteadyUnderFinger(hasBar ? tab : undefined),
    /** A call goes on, and its page is out of sight. */
    isCallHidden: useSteadyUnderFinger(messenger.callPhase === 'taken' && !isMessengerShown),
    // None on the pages of alarms and check-ins: a hold in the tab bar's place raises an alarm there.
    hasBanner: inSight === 'page' && !isPinShown && (isMessengerShown || !facts?.weight),
  };
}
