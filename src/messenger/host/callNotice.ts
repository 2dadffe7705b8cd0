import { inBackground } from '#/base/inBackground';
import { COMES, FRONT, order } from '#/navigation';
import { isAppActive, onAppActive } from '#/platform/appState';
import { incomingCall } from '#/platform/native/incomingCall';

/** By then the page of a call that may open has opened. */
const PAGE_OPENS_MS = 1000;

/** Rings by a notification, with buttons of its own, for as long as the page of a ringing call is not in sight. */
export function createCallNotice() {
  let callId: string | null = null;
  let shownId: string | null = null;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function show(id: string | null) {
    if (id === shownId) return;
    if (id) inBackground(Promise.resolve(incomingCall.showIncomingCall?.(id, null)));
    else if (shownId) incomingCall.endCall?.(shownId, 'shown');
    shownId = id;
  }

  function look() {
    clearTimeout(timer);
    const { layer, gate, front } = order.get();
    if (!callId || (isAppActive() && !gate && layer === 'messenger')) return show(null);
    const opensSoon = isAppActive() && COMES.asked >= FRONT[front];
    if (opensSoon) timer = setTimeout(show, PAGE_OPENS_MS, callId);
    else show(callId);
  }

  return {
    ring(id: string) {
      callId = id;
      look();
    },
    end() {
      callId = null;
      look();
    },
    listen() {
      const stops = [order.subscribe(look), onAppActive(look)];
      return () => {
        for (const stop of stops) stop();
      };
    },
  };
}
