import { useEffect, useEffectEvent, useRef } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { hideNudgeNotification, hideSessionNotification, showSessionNotification } from '#/api/checkinNotification';
import { useT } from '#/i18n';
import { ignoreFailure, inBackground } from '#/inBackground';
import {
  codeFromShareLink,
  getInitialShare,
  onMessengerCovers,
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
import { push } from '#/platform/push';
import { getCurrentCheckin, isOwnAlarmUp, reopenFailedRaise } from '#/safety';
import {
  getInitialEscortsLiveTap,
  getInitialMessagePeer,
  getInitialPanicRoute,
  onEscortsLiveNotification,
  onMessageNotification,
  onPanicNotification,
} from '../push/notifications';
import type { PanicRoute } from '../push/rules';
import { takeLaunchAction } from './launchActions';

/**
 * The push, link or text that launched the app is handled once, even if the root is rendered anew or another user signs
 * in.
 */
let isLaunchFollowed = false;
let isLaunchShareTaken = false;

let renewalTaps = 0;
function openRenewal() {
  renewalTaps += 1;
  openRoute('EscortsAvailability', { renew: true, tap: renewalTaps });
}
const openShared = (sharedText: string) =>
  routeRequests.ask({ route: 'CaveoShareResult', params: { sharedText }, outlivesSession: true });

/** Opens the pages that pushes, notification buttons, links, shared texts and calls lead to. */
export function useRoutingFromOutside(reach: Reach) {
  const { token, user, isLoading } = useAuth();
  const t = useT();
  const { close, open, openConversation, openWithShareCode } = useMessagesTile();
  const hasSession = token !== null;

  useEffect(() => onMessengerCovers(close), [close]);
  useEffect(() => routeRequests.setUser(user?.id), [user?.id]);
  useEffect(() => routeRequests.setReach(reach), [reach]);

  useEffect(() => {
    if (reach === 'signedIn') void reopenFailedRaise();
  }, [reach]);

  // A button of a notification brings the app to the front, with or without a gate in its way.
  const followAction = useEffectEvent(async () => {
    const request = await takeLaunchAction(hasSession);
    if (request) routeRequests.ask(request);
  });
  useEffect(() => {
    if (isLoading) return;
    void followAction();
    return onAppActive((active) => {
      if (active) void followAction();
    });
  }, [isLoading]);

  const showAlarm = ({ alarmId, ownerName }: { alarmId: string; ownerName?: string }) =>
    push.show({
      title: ownerName ? t('push.alarm_title_named', { owner_name: ownerName }) : t('push.alarm_title'),
      body: t('push.alarm_body_fallback'),
      data: { type: 'alarm', alarm_id: alarmId, ...(ownerName && { owner_name: ownerName }) },
    });
  const openFromPush = useEffectEvent((page: PanicRoute, isTapped: boolean) => {
    const opensSoon = routeRequests.ask({
      ...page,
      canWait: page.route === 'YourThree' && !isTapped,
      yieldsToOwnAlarm: !isTapped && isOwnAlarmUp(),
    });
    // Until its page can open, a notification announces the alarm.
    if (!opensSoon && page.route === 'AlarmAlert' && !isTapped) inBackground(showAlarm(page.params));
  });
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
      onPanicNotification((page, isTapped) => openFromPush(page, isTapped)),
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
    // Done again at the next sign-in: a late answer of the earlier session may have requested a page meanwhile.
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
    const ask = () => inBackground(followPending());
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

  // Brings the phone's check-in notification in line with the back end: it must not stay when the check-in has run out
  // or was ended on another phone.
  useEffect(() => {
    if (reach !== 'signedIn' || !token) return;
    let isStale = false;
    const align = () =>
      getCurrentCheckin(token)
        .then((checkin) => {
          if (isStale) return;
          if (checkin?.state === 'running') showSessionNotification(checkin, token);
          else hideSessionNotification();
        })
        .catch(ignoreFailure);
    void align();
    const stops = [
      onAppActive((active) => void (active && align())),
      push.onReceived(({ type }) => void (type === 'alarm_update' && align())),
    ];
    return () => {
      isStale = true;
      for (const stop of stops) stop();
    };
  }, [reach, token]);
}
