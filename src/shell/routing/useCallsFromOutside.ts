import { useEffect } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { inBackground } from '#/base/inBackground';
import { routeRequests, useMessagesTile } from '#/navigation';
import { onAppActive } from '#/platform/appState';
import { type CallEvent, incomingCall, onCallEvent } from '#/platform/native/incomingCall';
import { hasNativeModule } from '#/platform/native/module';
import { push } from '#/platform/push';

/** Calls ring in the messenger, and what was pressed on the phone's own call screen goes on there. */
export function useCallsFromOutside() {
  const hasSession = useAuth().token !== null;
  const { showCall, startHidden } = useMessagesTile();

  useEffect(() => {
    if (!hasSession) return;
    const open = () => routeRequests.ask({ route: 'Call', show: showCall, asked: true });
    const followPending = async () => {
      const call = await incomingCall.peekPendingCall?.();
      if (call?.cid) open();
    };
    const stops = [
      push.onReceived((data) => {
        if (data.event_type === 'messages.incoming_call') startHidden();
      }),
    ];
    if (hasNativeModule('IncomingCall')) {
      const ask = () => inBackground(followPending());
      ask();
      stops.push(
        onCallEvent((event) => {
          // To decline a call needs the messenger, but not its pages.
          const { action } = (event ?? {}) as Partial<CallEvent>;
          if (action === 'decline' || action === 'end') startHidden();
          else open();
        }),
        onAppActive((active) => void (active && ask())),
      );
    }
    return () => {
      for (const stop of stops) stop();
    };
  }, [hasSession, showCall, startHidden]);
}
