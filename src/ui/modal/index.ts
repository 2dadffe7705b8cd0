export { installSecureAlert, showSecureAlert } from './alerts';
export { SecureModal, SecureModalHost } from './layers';
export { ModalCard } from './ModalCard';
export { SecureAlertHost } from './SecureAlertHost';
