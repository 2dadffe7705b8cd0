import { showNudgeNotification } from '#/api/checkinNotification';
import { push } from '#/platform/push';
import type { PushData } from '#/platform/push.types';
import { isLiveExpiring, messagePeerFor, nudgeMinutesLeft, type PanicRoute, panicRouteFor } from './rules';

/** Safety pushes: those that the user opens (`isTapped`), and those that arrive while the app is in front. */
export function onPanicNotification(open: (route: PanicRoute, isTapped: boolean) => void): () => void {
  const follow = (data: PushData, isTapped = false) => {
    const route = panicRouteFor(data);
    if (route) open(route, isTapped);
  };
  const stopOpened = push.onOpened((data) => follow(data, true));
  const stopReceived = push.onReceived((data) => {
    // The alarm's own page shows its updates.
    if (data.type === 'alarm_update') return;
    if (data.type === 'nudge') showNudgeNotification(nudgeMinutesLeft(data));
    follow(data);
  });
  return () => {
    stopOpened();
    stopReceived();
  };
}

/** Messages whose notification the user opens, by their conversation. */
export const onMessageNotification = (open: (threadId: string) => void): (() => void) =>
  push.onOpened((data) => {
    const threadId = messagePeerFor(data);
    if (threadId) open(threadId);
  });

/** The listing's "available now" runs out, and the user wants to renew it. */
export const onEscortsLiveNotification = (open: () => void): (() => void) =>
  push.onOpened((data) => {
    if (isLiveExpiring(data)) open();
  });

let launch: Promise<PushData | null> | undefined;

/** What the notification that launched the app carried: read once, and the same for the life of the process. */
const launchData = () => (launch ??= push.launchData().catch(() => null));

export const getInitialPanicRoute = async () => panicRouteFor(await launchData());
export const getInitialMessagePeer = async () => messagePeerFor(await launchData());
export const getInitialEscortsLiveTap = async () => isLiveExpiring(await launchData());
