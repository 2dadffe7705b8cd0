export { installSecureAlert, showSecureAlert } from './alerts';
export { SecureModal, SecureModalHost } from './layers';
export { SecureAlertHost } from './SecureAlertHost';
