import { incomingCall } from '#/platform/native/incomingCall';
import type { PushData } from '#/platform/push.types';

/** Takes call pushes while the app is not in front: the phone's own call screen rings, or stops ringing. */
export async function incomingCallPushHandler(data: PushData): Promise<void> {
  const { event_type: event, call_id: callId, thread_id: threadId } = data;
  if (!callId) return;
  try {
    if (event === 'messages.incoming_call') {
      await incomingCall.showIncomingCall?.(String(callId), threadId ? String(threadId) : null);
    } else if (event === 'messages.call_cancel') {
      await incomingCall.endCall?.(String(callId), 'cancelled');
    }
  } catch {
    // The app is in the background: there is no screen to show the failure on.
  }
}
