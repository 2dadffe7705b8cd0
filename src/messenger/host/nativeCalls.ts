import { inBackground } from '#/base/inBackground';
import { type CallEvent, incomingCall, onCallEvent } from '#/platform/native/incomingCall';
import type { CallHandlers } from '../seams/tileSeams';

type Action = Exclude<CallEvent['action'], 'open'>;

const isAction = (action: unknown): action is Action => ['accept', 'decline', 'end'].includes(action as Action);

/** Joins the phone's own call screen and the messenger's calls. */
export function createNativeCalls() {
  let handlers: CallHandlers | null = null;

  async function handOver(to: CallHandlers) {
    const call = await incomingCall.getInitialCall?.();
    if (call?.cid) to.onIncomingCallPush(call.cid, call.from ?? '');
    incomingCall.flushActions?.();
  }

  return {
    /** Hands over at once the call that launched the app, and the buttons pressed on the phone's call screen. */
    register(next: CallHandlers) {
      handlers = next;
      inBackground(handOver(next));
    },
    listen: () =>
      onCallEvent((event) => {
        const { cid, action } = (event ?? {}) as Partial<CallEvent>;
        if (cid && isAction(action)) handlers?.onNativeCallAction(cid, action);
      }),
  };
}
