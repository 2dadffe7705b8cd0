import { useEffect, useEffectEvent, useRef } from 'react';
import { useAuth } from '#/api/AuthProvider';
import { inBackground } from '#/base/inBackground';
import { routeRequests, useMessagesTile } from '#/navigation';
import { onAppActive } from '#/platform/appState';
import { type CallEvent, incomingCall, onCallEvent } from '#/platform/native/incomingCall';
import { hasNativeModule } from '#/platform/native/module';
import { push } from '#/platform/push';

/** How long a call rings. */
const RING_MS = 45_000;

/** Calls ring in the messenger, and what was pressed on the phone's own call screen goes on there. */
export function useCallsFromOutside() {
  const hasSession = useAuth().token !== null;
  const { showCall, startHidden } = useMessagesTile();

  /** When a call came before it was known who is signed in. */
  const earlyAt = useRef(Number.NEGATIVE_INFINITY);
  const ring = useEffectEvent(() => {
    if (hasSession) startHidden();
    else earlyAt.current = Date.now();
  });
  useEffect(
    () =>
      push.onReceived((data) => {
        if (data.event_type === 'messages.incoming_call') ring();
      }),
    [],
  );

  useEffect(() => {
    if (!hasSession) return;
    if (Date.now() - earlyAt.current < RING_MS) startHidden();
    earlyAt.current = Number.NEGATIVE_INFINITY;
    const open = () => routeRequests.ask({ route: 'Call', show: showCall, asked: true });
    const followPending = async () => {
      const call = await incomingCall.peekPendingCall?.();
      if (call?.cid) open();
    };
    const stops: (() => void)[] = [];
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
