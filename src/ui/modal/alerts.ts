import { onSessionLeft } from '#/api/sessionLeft';
import { createStore } from '#/base/store';
import { redirectAlerts } from '#/platform/alert';

export interface AlertButton {
  text?: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
}

interface AlertOptions {
  cancelable?: boolean;
  onDismiss?: () => void;
}

export interface SecureAlertRequest {
  id: number;
  title?: string;
  message?: string;
  buttons: readonly AlertButton[];
  cancelable: boolean;
  onDismiss?: () => void;
}

const queue = createStore<readonly SecureAlertRequest[]>([]);
let lastId = 0;

export const alertQueue = {
  get: queue.get,
  subscribe: queue.subscribe,
  remove: (id: number) => queue.set(queue.get().filter((alert) => alert.id !== id)),
};

// An open question belongs to the session in which it was asked. What only informs stays.
onSessionLeft(() => queue.set(queue.get().filter(({ buttons }) => buttons.length < 2)));

const wordsOf = ({ title, message, buttons }: SecureAlertRequest) =>
  JSON.stringify([title, message, buttons.map(({ text }) => text)]);

/**
 * Queues an alert in the call shape of the platform's own; alerts show one at a time, oldest first. One with the same
 * words as an alert in the queue is left out: on a busy phone a button may be pressed again before its question shows.
 */
export function showSecureAlert(
  title?: string,
  message?: string,
  buttons?: readonly AlertButton[],
  options?: AlertOptions,
): void {
  lastId += 1;
  const alert: SecureAlertRequest = {
    id: lastId,
    title,
    message,
    buttons: buttons?.length ? buttons : [{ text: 'OK', style: 'default' }],
    cancelable: options?.cancelable !== false,
    onDismiss: options?.onDismiss,
  };
  if (queue.get().some((other) => wordsOf(other) === wordsOf(alert))) return;
  queue.set([...queue.get(), alert]);
}

/** Makes the platform's own alert call show its alerts inside the app. */
export const installSecureAlert = (): void =>
  redirectAlerts((title, message, buttons, options) =>
    showSecureAlert(title, message, buttons as AlertButton[] | undefined, options),
  );
