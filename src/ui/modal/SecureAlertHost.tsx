import { useSyncExternalStore } from 'react';
import { type AlertButton, alertQueue } from './alerts';
import { SecureModal } from './layers';
import { ModalCard } from './ModalCard';

/** Shows the oldest queued alert. */
export function SecureAlertHost() {
  const [alert] = useSyncExternalStore(alertQueue.subscribe, alertQueue.get);

  const dismiss = () => {
    if (!alert?.cancelable) return;
    alertQueue.remove(alert.id);
    alert.onDismiss?.();
  };
  const press = (button: AlertButton) => {
    if (alert) alertQueue.remove(alert.id);
    button.onPress?.();
  };
  return (
    <SecureModal visible={alert !== undefined} onRequestClose={dismiss} isAlert>
      {alert && (
        <ModalCard
          key={alert.id}
          title={alert.title}
          message={alert.message}
          buttons={alert.buttons}
          onPress={press}
          onDismiss={dismiss}
        />
      )}
    </SecureModal>
  );
}
