import { useEffect, useRef } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { hideNudgeNotification, hideSessionNotification, showSessionNotification } from '#/api/checkinNotification';
import {
  codeFromShareLink,
  getInitialShare,
  onPageNeedsLight,
  onShareReceived,
  openRoute,
  type Reach,
  routeRequests,
  SHARE_LINK_BASE,
  useMessagesTile,
} from '#/navigation';
import { onAppActive } from '#/platform/appState';
import { launchLink, onLink } from '#/platform/links';
import { incomingCall, onCallEvent } from '#/platform/native/incomingCall';
import { hasNativeModule } from '#/platform/native/module';
import { getCurrentCheckin } from '#/safety';
import {
  getInitialEscortsLiveTap,
  getInitialMessagePeer,
  getInitialPanicRoute,
  onEscortsLiveNotification,
  onMessageNotification,
  onPanicNotification,
} from '../push/notifications';
import { takeLaunchAction } from './launchActions';

/** What launched the app is followed once, however often the root is drawn anew or somebody signs in. */
let isLaunchFollowed = false;
let isLaunchShareTaken = false;

const openRenewal = () => openRoute('EscortsAvailability', { renew: true });
const openShared = (sharedText: string) =>
  routeRequests.ask({ route: 'CaveoShareResult', params: { sharedText }, outlivesSession: true });

/** Leads pushes, notification buttons, links, shared texts and calls to their pages, for the whole life of the app. */
export function useRoutingFromOutside(reach: Reach) {
  const { token } = useAuth();
  const { close, open, openConversation, openWithShareCode } = useMessagesTile();
  const hasSession = token !== null;

  useEffect(() => onPageNeedsLight(close), [close]);
  useEffect(() => routeRequests.setReach(reach), [reach]);

  // A button of a notification brings the app to the front, with or without a gate in its way.
  useEffect(() => {
    if (reach === 'nothing') return;
    const follow = async () => {
      const request = await takeLaunchAction(reach === 'signedIn');
      if (request) routeRequests.ask(request);
    };
    void follow();
    return onAppActive((active) => {
      if (active) void follow();
    });
  }, [reach]);

  useEffect(() => {
    if (!isLaunchShareTaken) {
      isLaunchShareTaken = true;
      void getInitialShare().then((text) => {
        if (text) openShared(text);
      });
    }
    return onShareReceived(openShared);
  }, []);

  useEffect(() => {
    if (!hasSession) return;

    const followLink = (link: string | null) => {
      const code = link?.startsWith(SHARE_LINK_BASE) ? codeFromShareLink(link) : null;
      if (code) openWithShareCode(code);
    };
    const followLaunch = async () => {
      const page = await getInitialPanicRoute();
      if (page) routeRequests.ask(page);
      const peer = await getInitialMessagePeer();
      if (peer) openConversation(peer);
      if (await getInitialEscortsLiveTap()) openRenewal();
      followLink(await launchLink().catch(() => null));
    };
    if (!isLaunchFollowed) {
      isLaunchFollowed = true;
      void followLaunch();
    }

    const stops = [
      onPanicNotification((page, isTapped) =>
        routeRequests.ask({ ...page, staysUnderMessenger: page.route === 'YourThree' && !isTapped }),
      ),
      onMessageNotification(openConversation),
      onEscortsLiveNotification(openRenewal),
      onLink(followLink),
    ];
    return () => {
      for (const stop of stops) stop();
    };
  }, [hasSession, openConversation, openWithShareCode]);

  // Only a sign-out ends a session. A root that is drawn anew after a failure leaves the check-in's notification up.
  const hadSession = useRef(false);
  const hasEnded = useRef(false);
  useEffect(() => {
    if (hadSession.current && !hasSession) {
      hasEnded.current = true;
      hideSessionNotification();
      hideNudgeNotification();
    }
    // Once more at the next sign-in: an answer that came late may have asked for a page of the session before.
    if (hasEnded.current) routeRequests.forget();
    if (hasSession) hasEnded.current = false;
    hadSession.current = hasSession;
  }, [hasSession]);

  // A call that was taken on the phone's own call screen goes on in the messenger.
  useEffect(() => {
    if (!hasSession || !hasNativeModule('IncomingCall')) return;
    const followPending = async () => {
      const call = await incomingCall.peekPendingCall?.();
      if (call?.cid) open();
    };
    const ask = () => void followPending().catch(() => {});
    ask();
    const stopEvents = onCallEvent(() => open());
    const stopActive = onAppActive((active) => {
      if (active) ask();
    });
    return () => {
      stopEvents();
      stopActive();
    };
  }, [hasSession, open]);

  // The phone's own notification of a check-in says what the back end says.
  useEffect(() => {
    if (reach !== 'signedIn' || !token) return;
    let isStale = false;
    getCurrentCheckin(token)
      .then((checkin) => {
        if (isStale) return;
        if (checkin?.state === 'running') showSessionNotification(checkin, token);
        else hideSessionNotification();
      })
      .catch(() => {});
    return () => {
      isStale = true;
    };
  }, [reach, token]);
}
