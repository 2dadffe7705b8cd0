import { inBackground } from '#/base/inBackground';
import type { CallEvent, IncomingCall } from '../incomingCall';
import { text } from '../notificationTexts';
import { type Answer, hideNotification, latestAnswer, onAnswer, showNotification } from './notifications';

const CALL = 'call';
const ACCEPT = 'accept';
const DECLINE = 'decline';

const isOfCall = ({ data }: Answer) => CALL in data;
const hide = () => inBackground(hideNotification(CALL));

const eventOf = ({ data, action }: Answer): CallEvent => ({
  cid: data[CALL] ?? '',
  action: action === ACCEPT || action === DECLINE ? action : 'open',
});

/**
 * "Decline" opens no app: where it was ended, the phone starts the script for this alone. The caller hears of it only
 * where the messenger still runs.
 */
export async function endDeclinedCall(action: string): Promise<void> {
  if (action === DECLINE) await hideNotification(CALL);
}

const listeners = new Set<(event: CallEvent) => void>();
/** True once the messenger listens. Until then an answer stays the latest notification response. */
let isListening = false;
let heldBack: CallEvent | null = null;
let isWatching = false;

function send(event: CallEvent) {
  for (const listener of [...listeners]) listener(event);
}

/** Passes on what the user does with the notification. */
function watch() {
  if (isWatching) return;
  isWatching = true;
  onAnswer((answer) => {
    if (!isOfCall(answer)) return;
    hide();
    if (!isListening) return;
    latestAnswer(isOfCall, true);
    send(eventOf(answer));
  });
}

export const incomingCall: IncomingCall = {
  async showIncomingCall(callId, threadId) {
    watch();
    await showNotification(async () => ({
      id: CALL,
      title: await text('messages.misc.call'),
      data: { [CALL]: callId, from: threadId ?? '' },
      channel: 'calls',
      actions: [
        {
          identifier: ACCEPT,
          buttonTitle: await text('messages.conversation.accept'),
          options: { opensAppToForeground: true },
        },
        {
          identifier: DECLINE,
          buttonTitle: await text('circleInvite.decline'),
          options: { opensAppToForeground: false },
        },
      ],
    }));
  },
  updateCall: hide,
  endCall: hide,

  async peekPendingCall() {
    const answer = latestAnswer((latest) => isOfCall(latest) && latest.action !== DECLINE, false);
    return answer && { cid: answer.data[CALL] };
  },

  async getInitialCall() {
    const answer = latestAnswer(isOfCall, true);
    if (!answer) return null;
    hide();
    // Declined while the messenger was not running: the call is over by now.
    if (answer.action === DECLINE) return null;
    heldBack = eventOf(answer);
    return { cid: answer.data[CALL], from: answer.data.from };
  },

  flushActions() {
    isListening = true;
    if (heldBack) send(heldBack);
    heldBack = null;
  },
};

export function onCallEvent(listener: (event: CallEvent) => void): () => void {
  watch();
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
    // The phone may end the app's page while the script runs on. What is pressed then waits for the next page.
    if (listeners.size === 0) isListening = false;
  };
}
