import { useEffect, useState } from 'react';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useAuth } from '#/api/AuthProvider';
import { persistBackupState } from '#/api/backupState';
import { isSessionOver } from '#/api/client';
import { reportPresence, setMutedThreads } from '#/api/notifications';
import { getPresenceDeviceId } from '#/api/presence';
import { inBackground } from '#/base/inBackground';
import { createStore } from '#/base/store';
import { LOOKUP_APP_KEY } from '#/caveo/lookup';
import { useLanguage } from '#/i18n';
import { callLine, navigateRoot, order, routeRequests, useMessagesTile } from '#/navigation';
import { callAudio } from '#/platform/native/callAudio';
import { incomingCall } from '#/platform/native/incomingCall';
import { savePhoto } from '#/platform/native/photoSave';
import {
  cancelVoiceRecording,
  playVoiceNote,
  startVoiceRecording,
  stopVoiceNote,
  stopVoiceRecording,
} from '#/platform/native/voiceNote';
import { push } from '#/platform/push';
import { floatingBarClearance } from '#/ui/frame';
import { createCallMedia } from '../calls/callMedia';
import { forwardMessagesDiagnostic } from '../core/diagnostics';
import type { TileSeams } from '../seams/tileSeams';
import { createCallNotice } from './callNotice';
import { persistMutedThreads } from './mutedThreads';
import { createNativeCalls } from './nativeCalls';
import { createShoutCards } from './shoutCards';

/** What the main app does for the messenger. `visible`: a person can see the messenger. */
export function useSeams(visible: boolean, onScanCode: () => Promise<string | null>): TileSeams {
  const { token, user, getBackupPassword, passwordChangedAt } = useAuth();
  const tile = useMessagesTile();
  const { lang } = useLanguage();
  const { bottom } = useSafeAreaInsets();
  // Functions made under an older access token use the present one.
  const [present] = useState(() => createStore(token));
  useEffect(() => present.set(token), [present, token]);
  const [resolveShoutPost] = useState(() => createShoutCards(present.get));
  const [calls] = useState(createNativeCalls);
  useEffect(() => calls.listen(), [calls]);
  const [notice] = useState(createCallNotice);
  useEffect(() => notice.listen(), [notice]);

  const leaveFor = (open: () => void) => () => {
    tile.close();
    open();
  };

  return {
    visible,
    onClose() {
      // Opened by a call, or over the page of an alarm, the messenger gives way to the page that it covered.
      const isHome = tile.isWanted;
      tile.close();
      if (isHome && order.get().inSight === 'page') navigateRoot('Launcher');
    },
    inboundThread: tile.inboundThread ?? undefined,
    onExitToShout: leaveFor(() => navigateRoot('Shout')),
    onResolveShoutPost: resolveShoutPost,
    onSavePhoto: savePhoto,

    startVoiceRecording,
    stopVoiceRecording,
    cancelVoiceRecording: () => inBackground(cancelVoiceRecording()),
    playVoiceNote,
    stopVoiceNote: () => inBackground(stopVoiceNote()),

    lookupAppKey: LOOKUP_APP_KEY || undefined,
    onSeeCaveoReports(number) {
      tile.close();
      navigateRoot('Search', { prefill: number });
    },

    bottomBarInset: tile.hasBar ? floatingBarClearance(bottom) : 0,
    lang,

    getBackupPassword,
    passwordChangedAt,
    onBackupState(summary) {
      if (!isSessionOver(present.get())) persistBackupState(summary);
    },

    onScanCode,
    displayName: user?.workingName,

    openNonce: tile.openNonce,
    openConversationPeerId: tile.openConversationPeerId ?? undefined,
    onConversationOpened: tile.clearOpenConversation,
    inboundShareCode: tile.inboundShareCode ?? undefined,
    onShareCodeConsumed: tile.clearInboundShareCode,
    onInboundConsumed: tile.clearInboundThread,

    onThreadPresence(thread, foreground) {
      tile.setAtRoot(thread === null);
      if (thread && foreground) inBackground(push.hideMessages(thread));
      const report = async () => {
        const device = await getPresenceDeviceId();
        const screenKey = thread === null ? 'messages:list' : `messages:thread:${thread}`;
        const now = present.get();
        if (now) await reportPresence(now, device, screenKey, foreground);
      };
      inBackground(report());
    },
    onBadgeCounts: tile.reportBadgeCounts,

    createCallMedia,
    registerCallHandlers: calls.register,
    reportIncomingCall: notice.ring,
    updateNativeCall: (callId, state) => incomingCall.updateCall?.(callId, state),
    onCallPhase(phase) {
      tile.followCall(phase);
      if (phase === 'ringing') routeRequests.ask({ route: 'Call', show: tile.showCall });
      else notice.end();
      // A call that was taken on its notification has yet to be shown.
      const isToBeShown = phase === 'ringing' || (phase === 'taken' && !visible);
      if (!isToBeShown) routeRequests.drop(({ route }) => route === 'Call');
    },
    onCallLine: callLine.set,
    onCallRing: (on) => (on ? callAudio.startRingtone?.() : callAudio.stopRingtone?.()),
    onCallRingback: (on) => (on ? callAudio.startRingback?.() : callAudio.stopRingback?.()),

    onMuteChanged(threads) {
      const now = present.get();
      // At a sign-out the phone is cleared before the messenger closes: nothing is written after that.
      if (!now || isSessionOver(now)) return;
      inBackground(persistMutedThreads(threads));
      inBackground(setMutedThreads(now, threads));
    },
    onDiagnostic: forwardMessagesDiagnostic,
  };
}
