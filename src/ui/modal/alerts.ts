import { redirectAlerts } from '#/platform/alert';

export interface AlertButton {
  text?: string;
  style?: 'default' | 'cancel' | 'destructive';
  onPress?: () => void;
}

export interface AlertOptions {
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

let queue: readonly SecureAlertRequest[] = [];
let lastId = 0;
const listeners = new Set<() => void>();

function setQueue(next: readonly SecureAlertRequest[]) {
  queue = next;
  for (const listener of listeners) listener();
}

export const alertQueue = {
  get: () => queue,
  subscribe(listener: () => void) {
    listeners.add(listener);
    return () => {
      listeners.delete(listener);
    };
  },
  remove: (id: number) => setQueue(queue.filter((alert) => alert.id !== id)),
};

/** Queues an alert in the call shape of the platform's own; alerts show one at a time, oldest first. */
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
  setQueue([...queue, alert]);
}

/** Makes the platform's own alert call show its alerts inside the app. */
export const installSecureAlert = (): void =>
  redirectAlerts((title, message, buttons, options) =>
    showSecureAlert(title, message, buttons as AlertButton[] | undefined, options),
  );
