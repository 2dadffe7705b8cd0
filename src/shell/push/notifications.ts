import { push } from '#/platform/push';
import type { PushData } from '#/platform/push.types';
import { isLiveExpiring, messagePeerFor, type PanicRoute, panicRouteFor } from './rules';

/** Safety notifications that the user taps. */
export const onPanicOpened = (open: (page: PanicRoute) => void): (() => void) =>
  push.onOpened((data) => {
    const page = panicRouteFor(data);
    if (page) open(page);
  });

/** Safety pushes that arrive while the app is in front. */
export const onPanicArrived = (follow: (page: PanicRoute, data: PushData) => void): (() => void) =>
  push.onReceived((data) => {
    // The alarm's own page shows its updates.
    const page = data.type === 'alarm_update' ? null : panicRouteFor(data);
    if (page) follow(page, data);
  });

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

/** What the notification that launched the app carried: read once, and the same until it is forgotten. */
const launchData = () => (launch ??= push.launchData().catch(() => null));

export function forgetLaunchData() {
  launch = undefined;
  push.forgetOpened();
}

export const getInitialPanicRoute = async () => panicRouteFor(await launchData());
export const getInitialMessagePeer = async () => messagePeerFor(await launchData());
export const getInitialEscortsLiveTap = async () => isLiveExpiring(await launchData());
